/** Ordering a database, a storage, a CDN resource or a drive. */
import { useGlobalEvents } from '@/core/async/buses'
import { createOnce } from '@/core/changes/createOnce'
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

const client = () => createServiceClient(CloudServiceHttpClient)

export async function countCloudServices(types: readonly ServiceType[]) {
  const options = { ...freshReadOptions(), ...spareOptions() }
  const { total_count } = await client().getList({ filter: oneOf('type', types), limit: 1 }, options)
  return Number(total_count) || 0
}

/** The sender of a form's orders (see `createOnce`). It gives the new service, and announces it on the bus. */
export function singleServiceOrder(
  types: readonly ServiceType[],
  refusalOf: (reply: CreateServiceResponse) => RefusalError,
) {
  const send = createOnce({
    order: () => `service ${types}`,
    /** Each product has an error field of its own. */
    create: (request: CreateServiceRequest) =>
      accept(
        client()
          .create(request)
          .then((reply = {}) => ({ service: reply.service, error: Object.keys(reply).length ? reply : undefined })),
        'service',
        (reply = {}) => refusalOf(reply),
      ),
    async find({ display_name, configuration_id }) {
      const name = display_name.trim()
      const filter = allOf(oneOf('type', types), contains('display_name', name))
      const { service = [] } = await client().getList({ filter }, freshReadOptions())
      return service.filter((one) => one.display_name?.trim() === name && one.configuration_id === configuration_id)
    },
  })
  return async (request: CreateServiceRequest) => {
    const created = await send(request)
    useGlobalEvents().emit('cloud.service.create', { id: created.id })
    return created
  }
}
