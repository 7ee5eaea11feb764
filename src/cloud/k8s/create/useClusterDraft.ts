import { computed, reactive, ref, watch } from 'vue'
import { generateDefaultName } from '@/cloud/console'
import type { Resource } from '@/core/changes/resource'
import { t } from '@/core/text/i18n'
import type {
  MaintenanceStrategy,
  MaintenanceWindowData,
  NetworkInfo,
  NewCluster,
  OidcProvider,
} from '@/service-definitions/k8s.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import type { ControlPlane } from '../clusterBlocks/controlPlane'
import { defaultNetwork, ipAddress, parseCidr } from '../clusterBlocks/network'
import { K8S_CLUSTER_NAME_MAX_LENGTH } from '../model/constants'
import { getMaintenanceWindow } from '../model/maintenance'
import { useK8sStore } from '../store/k8sStore'
import { newSlot } from './groupSlots'
import type { PendingCluster } from './pendingCluster'

interface Start {
  firstRegion: string
  /** Prices and sizes of a region; those of `firstRegion` are being loaded. */
  regionOffer: Resource<unknown, string>
  pending?: PendingCluster
}

/** What the customer has chosen for a new cluster. */
export function useClusterDraft({ firstRegion, regionOffer, pending }: Start) {
  const store = useK8sStore()
  const { configurationName, region } = pending ?? {}
  const wanted = store.getClusterConfiguration(configurationName)
  const isSold = (!configurationName || wanted) && (!region || region === firstRegion)
  if (!isSold)
    showNotification({
      type: 'warning',
      message: t('Выбранного кластера сейчас нет в продаже. Проверьте регион и конфигурацию'),
    })

  const draft = reactive({
    displayName: generateDefaultName(K8S_CLUSTER_NAME_MAX_LENGTH),
    region: firstRegion,
    plane: { name: (wanted ?? store.configurations.master.list?.[0])?.name ?? '' } as ControlPlane,
    version: undefined as string | undefined,
    strategy: store.defaultMaintenanceStrategy as MaintenanceStrategy,
    window: getMaintenanceWindow([store.defaultMaintenanceWindow ?? {}]) as MaintenanceWindowData[],
    network: defaultNetwork() as NetworkInfo,
    slots: pending?.groups?.map((group) => newSlot(group)) ?? [newSlot()],
    projectId: '',
    isPinned: true,
    oidcEnabled: false,
    oidc: {} as OidcProvider,
  })

  watch(() => draft.region, regionOffer.load)

  /** Changes only with a whole address range: half of one would take nodes from the groups. */
  const networkMax = ref(store.limits.nodes_per_cluster_limit)
  watch(
    () => draft.network,
    ({ cidr, subnet_mask_node: nodes }) => {
      const pods = ipAddress(cidr) === true && parseCidr(cidr)?.prefix
      if (pods && nodes) networkMax.value = store.getClusterNetworkExtremums({ pods, nodes }).npc[1]
    },
    { immediate: true },
  )

  function request(): NewCluster {
    const { name: configuration_name, ...masterNode } = draft.plane
    const display_name = draft.displayName.trim()
    return {
      name: display_name.toLowerCase().replace(/\s+/g, '-').slice(0, K8S_CLUSTER_NAME_MAX_LENGTH),
      display_name,
      region: draft.region,
      configuration_name,
      ...masterNode,
      version: draft.version ?? '',
      strategy: draft.strategy,
      window_data: draft.window,
      network_info: draft.network,
      worker_group: draft.slots.map(({ group }) => group),
      project_id: draft.projectId,
      ui_pinned: draft.isPinned,
      oidc: draft.oidcEnabled ? draft.oidc : undefined,
    }
  }

  const isComplete = computed(() => {
    const { name, region, configuration_name, version, project_id, worker_group, oidc } = request()
    const hasOidc = !oidc || (oidc.issuer_url && oidc.client_id)
    return !!(name && region && configuration_name && version && project_id && worker_group.length && hasOidc)
  })

  return { draft, networkMax, request, isComplete }
}
