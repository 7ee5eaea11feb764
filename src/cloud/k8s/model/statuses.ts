import { t } from '@/core/text/i18n'
import type {
  AddonInfo,
  AddonStatus,
  ClusterInfo,
  ClusterStatus,
  NodeInfo,
  NodeStatus,
} from '@/service-definitions/k8s.v1'
import { useCustomerStore } from '@/session/customer'

/** A status that the panel does not know counts as "UNKNOWN". */
const rowOf = <Row>(table: Record<string, Row> & { UNKNOWN: Row }, status = '') =>
  (Object.hasOwn(table, status) && table[status]) || table.UNKNOWN

const textColors = { error: 'text-error', success: 'text-success', warning: 'text-warning', secondary: 'text-muted' }

function clusterRow(value: Lowercase<ClusterStatus>, text: string, role: keyof typeof textColors, animation = false) {
  return { value, text, animation, color: { text: textColors[role], progress: role } }
}

export const getClusterStatuses = () => ({
  BLOCKED: clusterRow('blocked', t('Выключен'), 'error'),
  REMOVING: clusterRow('removing', t('Удаление{#status}'), 'error'),
  PROVISIONING: clusterRow('provisioning', t('Применение конфигурации'), 'success', true),
  HEALTHY: clusterRow('healthy', t('Запущен'), 'success'),
  DEGRADED: clusterRow('degraded', t('Есть ошибки'), 'warning', true),
  FAILED: clusterRow('failed', t('Ошибка'), 'error'),
  UNKNOWN: clusterRow('unknown', '', 'secondary'),
})

export function isCustomerBlocked() {
  const { customer } = useCustomerStore()
  return customer.isBlocked() || customer.isBlockedByMoney()
}

export const getClusterStatus = (cluster?: ClusterInfo) =>
  rowOf(getClusterStatuses(), isCustomerBlocked() ? 'BLOCKED' : cluster?.status)

function addonRow(value: Lowercase<AddonStatus>, color: string, text: string, tooltip: string) {
  return { value, color, text, tooltip }
}

export const getAddonStatuses = () => ({
  UNKNOWN: addonRow('unknown', 'rich-grey', 'Unknown', t('Не удалось определить статус.')),
  PENDING: addonRow('pending', 'warning', 'Pending', t('Ожидание')),
  INSTALLING: addonRow('installing', 'info', t('Установка'), t('Дополнение устанавливается')),
  INSTALLED: addonRow('installed', 'success', t('Работает'), t('Дополнение работает')),
  ERROR: addonRow('error', 'error', t('Не работает'), t('Дополнение не работает')),
  REMOVING: addonRow('removing', 'error', t('Удаляется'), t('Дополнение удаляется')),
})

export const getAddonStatus = (addon?: AddonInfo) => rowOf(getAddonStatuses(), addon?.status)

function nodeRow(name: string, color: string, tooltip: string) {
  return { name, color, tooltip, variant: 'tonal' as const }
}

export const getWorkerGroupNodeStatus = (node: NodeInfo) =>
  rowOf(
    {
      UNKNOWN: nodeRow(t('Неизвестно'), 'warning', t('Не удалось определить статус.')),
      PENDING: nodeRow(t('Запускается'), 'info', t('Нода готовится к работе')),
      RUNNING: nodeRow(t('Работает'), 'success', t('Нода работает')),
      STOPPED: nodeRow(t('Не работает'), 'error', t('Нода остановлена')),
      REMOVING: nodeRow(t('Удаляется'), 'error', t('Нода удаляется')),
      REMOVED: nodeRow(t('Удалена'), 'secondary', t('Нода удалена')),
    },
    node.status,
  )

export const hasWorkerGroupNodeStatus = (statuses: NodeStatus[], node: NodeInfo) =>
  statuses.includes(node.status ?? 'UNKNOWN')
