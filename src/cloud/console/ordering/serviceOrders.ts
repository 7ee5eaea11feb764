/** Ordering a database, a storage, a CDN resource or a drive. */
import { useGlobalEvents } from '@/core/async/buses'
import { createAbortError } from '@/core/errors/errors'
import { createOnce } from '@/core/errors/lostReply'
import { accept, type RefusalError } from '@/core/errors/refusals'
import { allOf, contains, oneOf } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, spareOptions } from '@/core/transport/requestPresets'
import {
  CloudServiceHttpClient,
  type CreateServiceRequest,
  type CreateServiceResponse,
  type ServiceType,
} from '@/service-definitions/cloud.v1'
import { onCustomerLeft } from '@/session/topicStore'

const client = () => createServiceClient(CloudServiceHttpClient)

export async function countCloudServices(types: readonly ServiceType[]) {
  const options = { ...freshReadOptions(), ...spareOptions() }
  const { total_count } = await client().getList({ filter: oneOf('type', types), limit: 1 }, options)
  return Number(total_count) || 0
}

/** The sender of one form's order (see `createOnce`). It gives the new service, and announces it on the bus. */
export function singleServiceOrder(
  types: readonly ServiceType[],
  refusalOf: (reply: CreateServiceResponse) => RefusalError,
) {
  const send = createOnce({
    /** Each product has an error field of its own. */
    create: (request: CreateServiceRequest) =>
      accept(
        client()
          .create(request)
          .then((reply = {}) => ({ service: reply.service, error: Object.keys(reply).length ? reply : undefined })),
        'service',
        (reply = {}) => refusalOf(reply),
      ),
    async findNamesakes({ display_name }) {
      const filter = allOf(oneOf('type', types), contains('display_name', display_name.trim()))
      return (await client().getList({ filter }, freshReadOptions())).service ?? []
    },
  })
  return async (request: CreateServiceRequest) => {
    let hasLeft = false
    const stopListening = onCustomerLeft(() => (hasLeft = true))
    const { created } = await send(request).finally(stopListening)
    if (hasLeft) throw createAbortError() // what follows an order would be done to the other account
    useGlobalEvents().emit('cloud.service.create', { id: created.id })
    return created
  }
}
