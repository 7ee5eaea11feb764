import { computed, onBeforeMount, onScopeDispose, reactive } from 'vue'
import { createResource } from '@/core/async/resource'
import { CLOUD_REGION } from '@/core/constants'
import { useService } from '@/core/services'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient, type CreateServiceRequest, type ServiceType } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { PendingActionQueue, type PendingActionType } from '@/shell/routing/pendingActions'
import { listCloudServices } from '../dialogs/cloudServices'
import { generateDefaultName } from '../names/generateDefaultName'
import { useCloudSidebarStore } from '../sidebar/sidebarStore'
import { singleServiceOrder } from './serviceOrders'

export type OrderBasics<Own> = ReturnType<typeof useOrderBasics<Own>>

/**
 * What the order of a product with a single configuration loads and asks in any case; `CloudOrderForm` shows it.
 * `readOwn` reads what else the page needs.
 */
export function useOrderBasics<Own>(
  type: ServiceType,
  pendingType: PendingActionType,
  readOwn: (options: RequestOptions) => Promise<Own>,
) {
  const sidebar = useCloudSidebarStore()
  const fields = reactive({ displayName: generateDefaultName(25), description: '', projectId: '', uiPinned: true })

  async function read(options: RequestOptions) {
    const [existing, { configuration = [] }, own] = await Promise.all([
      listCloudServices(type, options),
      createServiceClient(CloudServiceHttpClient).getConfigurationList({}, options),
      readOwn(options),
    ])
    return { existing, configuration: configuration.find((offered) => offered.type === type), own }
  }
  const offer = createResource<Awaited<ReturnType<typeof read>> | undefined>({ empty: () => undefined, read })
  const configuration = computed(() => offer.data?.configuration)
  onScopeDispose(offer.reset)
  onBeforeMount(() => offer.load())

  const queue = useService(PendingActionQueue)
  if (queue.getLastItem()?.type === pendingType) queue.clear()

  const request = () => ({
    configuration_id: configuration.value?.id ?? '',
    display_name: fields.displayName,
    description: fields.description,
    region: CLOUD_REGION,
    project_id: fields.projectId,
    ui_pinned: fields.uiPinned,
  })

  /** The order's `send`. */
  function sender(refusalOf: Parameters<typeof singleServiceOrder>[1]) {
    const send = singleServiceOrder([type], refusalOf)
    return async (order: CreateServiceRequest) =>
      send({ ...order, ui_pinned_after_rank: order.ui_pinned ? await sidebar.rankForNewPin() : undefined })
  }

  return { fields, offer, request, sender, price: () => Number(configuration.value?.price_day) || 0 }
}
