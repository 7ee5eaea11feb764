import { isSame } from '@/core/changes/edits'
import { createAbortError } from '@/core/errors/errors'
import { isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type {
  ClusterInfo,
  MaintenanceStrategy,
  MaintenanceWindowData,
  OidcProvider,
} from '@/service-definitions/k8s.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import type { ControlPlane } from '../clusterBlocks/controlPlane'
import { getMaintenanceStrategy, getMaintenanceWindow } from '../model/maintenance'
import { changesFailedText, k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { readCluster } from '../store/requests'
import { overtaken } from './changes'

/** Each part is sent by a request of its own. */
export interface ClusterSettingsSnapshot {
  plane: ControlPlane
  version?: string
  strategy: MaintenanceStrategy
  window: MaintenanceWindowData[]
}
type Part = keyof ClusterSettingsSnapshot

export function settingsOf(cluster: ClusterInfo): ClusterSettingsSnapshot {
  const store = useK8sStore()
  const { strategy, window = [] } = cluster.maintenance ?? {}
  return {
    plane: { name: cluster.configuration_info?.name ?? '', ...store.getControlPlaneConfigurationData(cluster) },
    version: cluster.version,
    strategy: getMaintenanceStrategy(strategy)?.value ?? store.defaultMaintenanceStrategy,
    window: getMaintenanceWindow(window.flatMap(({ window_data = [] }) => window_data)),
  }
}

const readAnew = async (cluster: ClusterInfo) => (await readCluster(cluster.id, freshReadOptions())) ?? cluster

const failureOf = (part: Part) =>
  ({
    plane: t('Ошибка при обновлении конфигурации кластера. Попробуйте повторить позже.'),
    version: t('Ошибка при обновлении версии кластера. Попробуйте повторить позже.'),
    strategy: t('Ошибка при обновлении релизного канала кластера. Попробуйте повторить позже.'),
    window: t('Ошибка при обновлении периода обновлений системы. Попробуйте повторить позже.'),
  })[part]

function send(part: Part, { id: cluster_id, maintenance }: ClusterInfo, wanted: ClusterSettingsSnapshot) {
  const { cluster: service } = useK8sStore().api
  const [window] = wanted.window
  const window_id = maintenance?.window?.[0]?.window_id
  const text = failureOf(part)
  const advice = t('Кластер сейчас обновляется. Дождитесь окончания и повторите действие.')
  const refusalOf = (error?: { code: string }) =>
    new RefusalError(error, { ALREADY_RECONFIGURING: { text, advice } }, text)
  return {
    plane: () => accept(service.updateConfiguration({ cluster_id, ...wanted.plane }), 'cluster', refusalOf),
    version: () => accept(service.updateCluster({ cluster_id, version: wanted.version }), 'cluster', refusalOf),
    strategy: () =>
      unlessRefused(service.updateMaintenanceStrategy({ cluster_id, strategy: wanted.strategy }), refusalOf),
    window: () =>
      accept(
        window_id
          ? service.updateMaintenanceWindow({ cluster_id, window_id, window_data: window })
          : service.createMaintenanceWindow({ cluster_id, window }),
        'window',
        refusalOf,
      ),
  }[part]()
}

/**
 * Sends the parts in which `wanted` differs from `baseline`, and stops at the first that fails. Each accepted part goes
 * into `baseline`, so the next attempt sends only what is still open.
 */
export async function applySettings(
  cluster: ClusterInfo,
  baseline: ClusterSettingsSnapshot,
  wanted: ClusterSettingsSnapshot,
  hasStayed: () => boolean,
) {
  const { resources } = useK8sStore()

  async function apply(part: Part, newest: ClusterInfo) {
    const isAppliedIn = (record: ClusterInfo) => isSame(settingsOf(record)[part], wanted[part])
    // By another tab, or by an attempt whose reply was lost.
    if (isAppliedIn(newest)) return
    const request: Promise<unknown> = send(part, newest, wanted)
    await request.catch(unlessDone(async () => isAppliedIn(await readAnew(cluster))))
  }

  try {
    const newest = await readAnew(cluster)
    if (!hasStayed()) throw createAbortError()
    const isChanged = (part: Part) => !isSame(baseline[part], wanted[part])
    // A cluster whose control plane is being changed refuses a new version: the rest must not wait for that.
    const order: Part[] = isChanged('plane')
      ? ['plane', 'strategy', 'window', 'version']
      : ['version', 'strategy', 'window']
    const open = order.filter(isChanged)
    const [shown, now] = [cluster, newest].map(settingsOf)
    if (open.some((part) => !isSame(shown[part], now[part]) && !isSame(wanted[part], now[part]))) {
      await resources.cluster.refresh()
      throw overtaken()
    }
    for (const part of open) {
      await resources.cluster.change(() => apply(part, newest), { reload: false })
      Object.assign(baseline, { [part]: wanted[part] })
    }
  } catch (error) {
    if (isUnanswered(error)) showNotification({ type: 'error', message: failureOf('plane') })
    throw error
  }
}

/**
 * A service that doesn't know the field takes the request for a renaming: so the present names go along, and only a
 * cluster that shows the provider counts as changed.
 */
export function saveOidc(shown: ClusterInfo, oidc: OidcProvider) {
  const { api, resources } = useK8sStore()
  const fieldsOf = ({ issuer_url = '', client_id = '' }: OidcProvider = {}) => [issuer_url, client_id]
  const isAppliedIn = (cluster?: ClusterInfo) => !!cluster && isSame(fieldsOf(cluster.oidc), fieldsOf(oidc))
  async function lookUp() {
    const cluster = await readAnew(shown)
    return isAppliedIn(cluster) && cluster
  }
  return resources.cluster.change(async () => {
    const { id: cluster_id, display_name, description } = await readAnew(shown)
    const request = api.cluster.updateCluster({ cluster_id, display_name, description, oidc })
    const refusalOf = (error?: { code: string }) => k8sRefusal(error, changesFailedText())
    const cluster = await accept(request, 'cluster', refusalOf).catch(unlessDone(lookUp))
    if (!isAppliedIn(cluster)) throw refusalOf()
  })
}
