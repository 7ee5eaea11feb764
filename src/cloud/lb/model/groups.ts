/** Target groups: new ones, their locks, and what the screens say of their targets. */
import { generateDefaultName } from '@/cloud/console'
import type { Edit } from '@/core/changes/edits'
import { t } from '@/core/text/i18n'
import type { Balancer, LbPrivateNetwork, Target, TargetGroup, TargetGroupDraft } from '@/service-definitions/lb.v1'
import { isIpInSubnet } from '@/uikit/fields/validators'
import { isManaged, uncheckedText } from './balancer'
import {
  LB_DEFAULT_HEALTH_INTERVAL_SEC,
  LB_DEFAULT_HEALTH_TIMEOUT_SEC,
  LB_DEFAULT_LISTEN_PORT,
  LB_DEFAULT_TARGET_PORT,
  LB_GENERATED_NAME_MAX_LENGTH,
} from './constants'

const lastPort = 65_535
export const isUsablePort = (port?: number) => Number.isInteger(port) && port! >= 1 && port! <= lastPort

export function generateGroupName(siblings: TargetGroupDraft[]): string {
  const name = generateDefaultName(LB_GENERATED_NAME_MAX_LENGTH)
  return siblings.some((sibling) => sibling.name === name) ? generateGroupName(siblings) : name
}

export function createTargetGroupDraft(siblings: TargetGroupDraft[] = []): TargetGroupDraft {
  const ports = siblings.map(({ listen_port = 0 }) => listen_port).filter(isUsablePort)
  return {
    name: generateGroupName(siblings),
    listen_port: ports.length ? Math.min(Math.max(...ports) + 1, lastPort) : LB_DEFAULT_LISTEN_PORT,
    target_port: LB_DEFAULT_TARGET_PORT,
    algorithm: 'ROUND_ROBIN',
    health_check: {
      enabled: true,
      type: 'TCP',
      interval_sec: LB_DEFAULT_HEALTH_INTERVAL_SEC,
      timeout_sec: LB_DEFAULT_HEALTH_TIMEOUT_SEC,
    },
    target: [],
  }
}

/** As it is now, for a request that outlives the form's next edit. */
export const copyOf = <Group extends TargetGroupDraft>(group: Group): Group => JSON.parse(JSON.stringify(group))

/** Tells the targets of a group apart, also those that have no id yet. */
export const keyOfTarget = ({ type, service_id, ip }: Target) => (type === 'VPS' ? `vps:${service_id}` : `ip:${ip}`)
export const holds = (group: TargetGroupDraft | undefined, target: Target) =>
  !!group?.target?.some((own) => keyOfTarget(own) === keyOfTarget(target))

/** The service takes a group whole: what was edited goes into the newest, so that changes made elsewhere stay. */
export function withEdits(newest: TargetGroup, edit: Edit<TargetGroup>): TargetGroupDraft {
  const { proxy_protocol_v2: _, ...group } = edit(newest)
  return group
}

export interface LbLock {
  is: boolean
  hint: string
  /** The only reason is that a cluster owns the balancer. */
  managed: boolean
}
const lock = (hint = '', managed = false): LbLock => ({ is: !!hint, hint, managed })

export function getBalancerLock(balancer: Balancer) {
  if (balancer.status === 'CREATING') return lock(t('Дождитесь, пока балансировщик будет создан'))
  if (balancer.status === 'ERROR') return lock(t('Балансировщик не запустился — действия над группами недоступны'))
  return isManaged(balancer) ? lock(t('Доступно через Kubectl'), true) : lock()
}

export function getTargetGroupLock(balancer: Balancer, { status }: TargetGroup) {
  if (status === 'CREATING') return lock(t('Дождитесь, пока группа будет создана'))
  return status === 'DELETING' ? lock(t('Группа удаляется')) : getBalancerLock(balancer)
}

export function getTargetType({ type, ip }: Target, { subnet, mask }: LbPrivateNetwork) {
  const globe = 'globe-16-outlined'
  if (type === 'EXTERNAL_IP')
    return { icon: 'ip-16-outlined', accessIcon: globe, tooltip: t('Внешний ресурс с публичным доступом') }
  return ip && subnet && mask && isIpInSubnet(ip, subnet, mask)
    ? { icon: 'vps-16-outlined', accessIcon: 'privateNetwork-16-outlined', tooltip: t('VPS ресурс из приватной сети') }
    : { icon: 'vps-16-outlined', accessIcon: globe, tooltip: t('VPS ресурс с публичным доступом') }
}

export function getTargetHealth(health: Target['health'], isChecked = true) {
  const entry = (text: string, color: string, tooltip: string) => ({ text, color, tooltip })
  if (health === 'DELETED')
    return entry(t('Сервер удалён'), 'text-muted', t('Сервера больше нет. Уберите его из группы.'))
  if (!isChecked) return entry(t('Неизвестно'), 'text-muted', uncheckedText())
  if (health === 'AVAILABLE')
    return entry(t('Отвечает'), 'text-success', t('Ресурс проходит проверку и получает трафик.'))
  if (health === 'UNAVAILABLE')
    return entry(t('Не отвечает'), 'text-error', t('Ресурс не проходит проверку и не получает трафик.'))
  return entry(t('Неизвестно'), 'text-muted', t('Ресурс ещё не проверен.'))
}

/** The targets without this one if it is among them, else with it. */
export const toggled = (targets: Target[], target: Target) =>
  holds({ target: targets }, target)
    ? targets.filter((own) => keyOfTarget(own) !== keyOfTarget(target))
    : [...targets, target]
