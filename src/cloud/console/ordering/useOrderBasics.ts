import { onBeforeMount, reactive } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { useResource } from '@/core/changes/useResource'
import { CLOUD_REGION } from '@/core/constants'
import { useService } from '@/core/services'
import { createServiceClient } from '@/core/transport/clients'
import {
  CloudServiceHttpClient,
  type Service,
  type ServiceConfiguration,
  type ServiceType,
} from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { PendingActionQueue, type PendingActionType } from '@/shell/routing/pendingActions'
import { priceIn } from '@/uikit/text/prices'
import { listCloudServices } from '../dialogs/cloudServices'
import { generateDefaultName } from '../names/generateDefaultName'
import { singleServiceOrder } from './serviceOrders'

/** The customer's services of one kind, from which a form proposes a name. Nothing waits for them: use `ifSoon`. */
export const useOwnServices = (type: ServiceType) =>
  useResource({
    waits: true,
    empty: (): Service[] => [],
    read: (options) => listCloudServices(type, options),
  })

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
  const fields = reactive({ displayName: generateDefaultName(25), description: '', projectId: '', uiPinned: true })

  const existing = useOwnServices(type)
  const offer = useResource<{ own: Own } | undefined>({
    waits: true,
    empty: () => undefined,
    async read(options) {
      const [own] = await Promise.all([readOwn(options), ifSoon(existing.load())])
      return { own }
    },
  })
  /** Apart from the rest: an order reads the price anew, and waits for nothing else. */
  const configuration = useResource({
    waits: true,
    empty: (): ServiceConfiguration | undefined => undefined,
    read: async (options) =>
      (await createServiceClient(CloudServiceHttpClient).getConfigurationList({}, options)).configuration?.find(
        (offered) => offered.type === type,
      ),
  })
  const load = () => Promise.all([offer.load(), configuration.load()])
  onBeforeMount(load)

  useService(PendingActionQueue).take(pendingType)

  const request = () => ({
    configuration_id: configuration.data?.id ?? '',
    display_name: fields.displayName,
    description: fields.description,
    region: CLOUD_REGION,
    project_id: fields.projectId,
    ui_pinned: fields.uiPinned,
  })

  const price = () => ({ day: priceIn(configuration.data, 'price_day') })
  /** Billed by use: with a price of 0, too, the balance has to hold something. */
  const needed = () => ({ day: price().day || 10 })

  return {
    fields,
    existing,
    offer,
    configuration,
    load,
    request,
    /** Makes the order's `send`. */
    sender: (refusalOf: Parameters<typeof singleServiceOrder>[1]) => singleServiceOrder([type], refusalOf),
    /** What the order's money is about. */
    terms: {
      price,
      reloadPrice: () => configuration.ensureFresh(),
      needed,
      pressAgain: true,
    },
  }
}
