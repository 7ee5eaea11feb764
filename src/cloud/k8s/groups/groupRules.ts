import { currentLocale, t } from '@/core/text/i18n'
import { providerNow } from '@/core/transport/serverClock'
import type { NodeInfo, WorkerGroup } from '@/service-definitions/k8s.v1'
import type { SearchKeys } from '@/uikit/lists/deepSearch'
import type { ListSort } from '@/uikit/lists/useList'
import { countNodes } from '../model/cluster'
import { groupName } from '../model/paths'
import { hasWorkerGroupNodeStatus } from '../model/statuses'

export const needsAttention = (node: NodeInfo) => hasWorkerGroupNodeStatus(['UNKNOWN', 'STOPPED'], node)

export const isGoing = (record?: WorkerGroup | NodeInfo) =>
  !record || record.status === 'REMOVING' || record.status === 'REMOVED'

export const isLiveGroup = ({ status = 'UNKNOWN' }: WorkerGroup) => !['REMOVING', 'REMOVED', 'UNKNOWN'].includes(status)

const byPrefix = { strategy: 'starts_with' } as const
export const groupSearchKeys: SearchKeys = {
  group_configuration: { keys: { display_name: {} } },
  status: {},
  node_info: { type: 'array', keys: { name: byPrefix, public_ip: byPrefix, local_ip: byPrefix } },
}

/** Without a key they stay in the service's order. */
export function arrangeGroups(groups: WorkerGroup[], { filter, sort }: { filter?: string; sort: ListSort }) {
  const { compare } = new Intl.Collator(currentLocale(), { numeric: true })
  function ascending(a: WorkerGroup, b: WorkerGroup) {
    if (sort.key === 'name') return compare(groupName(a), groupName(b))
    if (sort.key === 'cost') return (a.price_day ?? 0) - (b.price_day ?? 0)
    return sort.key === 'count' ? countNodes([a]) - countNodes([b]) : 0
  }
  return groups
    .filter((group) => filter !== 'warning' || group.node_info?.some(needsAttention))
    .sort((a, b) => (sort.order === 'desc' ? ascending(b, a) : ascending(a, b)))
}

export function getGroupBadge({ status }: WorkerGroup) {
  if (status === 'RUNNING') return { text: t('Работает'), color: 'text-success' }
  if (status === 'SCALING_UP') return { text: t('Добавление нод'), color: 'text-info', animation: true }
  if (status === 'SCALING_DOWN') return { text: t('Удаление нод'), color: 'text-info', animation: true }
  if (status === 'REMOVING') return { text: t('Удаляется'), color: 'text-error', animation: true }
  return { text: status === 'REMOVED' ? t('Удалена') : t('Неизвестно'), color: 'text-muted' }
}

export function getUptime({ created_at }: NodeInfo, now = providerNow()) {
  const minutes = Math.floor((now - Date.parse(`${created_at}Z`)) / 60_000)
  if (Number.isNaN(minutes) || minutes < 0) return ''
  if (minutes >= 24 * 60) return `${Math.floor(minutes / (24 * 60))} ${t('д.')}`
  return minutes >= 60 ? `${Math.floor(minutes / 60)} ${t('ч.')}` : `${minutes} ${t('мин.')}`
}
