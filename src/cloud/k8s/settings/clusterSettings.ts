import { isSame } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { lookUpOptions } from '@/core/transport/requestPresets'
import { unrepeatable } from '@/service-definitions/defineService'
import type {
  ClusterInfo,
  MaintenanceStrategy,
  MaintenanceWindowData,
  OidcProvider,
} from '@/service-definitions/k8s.v1'
import type { ControlPlane } from '../clusterBlocks/controlPlane'
import { getMaintenanceStrategy, getMaintenanceWindow } from '../model/maintenance'
import { changesFailedText, k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { readCluster } from '../store/requests'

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
    plane: () => unlessRefused(service.updateConfiguration({ cluster_id, ...wanted.plane }), refusalOf),
    version: () =>
      unlessRefused(service.updateCluster({ cluster_id, version: wanted.version }, unrepeatable.defaults), refusalOf),
    strategy: () =>
      unlessRefused(service.updateMaintenanceStrategy({ cluster_id, strategy: wanted.strategy }), refusalOf),
    window: () =>
      unlessRefused(
        window_id
          ? service.updateMaintenanceWindow({ cluster_id, window_id, window_data: window })
          : service.createMaintenanceWindow({ cluster_id, window }),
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
) {
  const isChanged = (part: Part) => !isSame(baseline[part], wanted[part])
  // A cluster whose control plane is being changed refuses a new version: the rest must not wait for that.
  const order: Part[] = isChanged('plane')
    ? ['plane', 'strategy', 'window', 'version']
    : ['version', 'strategy', 'window']
  for (const part of order.filter(isChanged)) {
    async function isApplied() {
      const now = await readCluster(cluster.id, lookUpOptions())
      return now && isSame(settingsOf(now)[part], wanted[part]) && {}
    }
    const change = () =>
      attempt<unknown>(() => send(part, cluster, wanted), { done: isApplied, failure: failureOf(part) })
    await useK8sStore().resources.cluster.change(change, { reload: false })
    Object.assign(baseline, { [part]: wanted[part] })
  }
}

/**
 * A service that doesn't know the field takes the request for a renaming: so the present names go along, and only a
 * cluster that shows the provider counts as changed.
 */
export function saveOidc({ id: cluster_id }: ClusterInfo, oidc: OidcProvider) {
  const { api, resources } = useK8sStore()
  const fieldsOf = ({ issuer_url = '', client_id = '' }: OidcProvider = {}) => [issuer_url, client_id]
  return resources.cluster.edit(async (cluster) => {
    const { display_name, description } = cluster ?? {}
    const request = api.cluster.updateCluster({ cluster_id, display_name, description, oidc })
    const saved = await accept(request, 'cluster', (error) => k8sRefusal(error, changesFailedText()))
    if (!isSame(fieldsOf(saved.oidc), fieldsOf(oidc))) throw k8sRefusal(undefined, changesFailedText())
  })
}
