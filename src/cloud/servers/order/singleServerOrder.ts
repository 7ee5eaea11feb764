import { removeCidrSuffix } from '@/cloud/network'
import { createOnce } from '@/core/changes/createOnce'
import { accept, RefusalError } from '@/core/errors/refusals'
import { contains } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { ManageServiceHttpClient, type CreateVpsResponse, type VpsInfo } from '@/service-definitions/vps.v1'
import { explainFailure } from './createFailures'
import type { ServerAccessInfo } from './handOvers'
import type { CreateVpsInput } from './serverOrder'
import { useVpsStore } from '../vpsStore'

/** Its `details` tell which sum is missing and which fields are wrong. */
export class CreateVpsRefusal extends RefusalError {
  readonly details: NonNullable<CreateVpsResponse['error']> | undefined
  constructor(details: CreateVpsResponse['error']) {
    super(details)
    this.details = details
  }
}

/** The sender of a form's or a store's orders: see `createOnce`. */
export const singleServerOrder = () =>
  createOnce({
    order: () => 'server',
    failure: explainFailure().message,
    create: (input: CreateVpsInput) =>
      accept(useVpsStore().createVps(input), 'vps', (error) => new CreateVpsRefusal(error)),
    async find({ display_name = '', region }) {
      const filter = contains('display_name', display_name)
      const { vps = [] } = await createServiceClient(ManageServiceHttpClient).getList({ filter }, freshReadOptions())
      return vps.filter((server) => server.display_name === display_name && server.region === region)
    },
  })

/** For `newServerAccessInfo`. */
export function accessInfoOf(server: VpsInfo, password = ''): ServerAccessInfo {
  const ip = removeCidrSuffix(server.additional_ip_address?.[0] ?? server.private_network?.[0]?.ip?.[0] ?? '')
  return { slug: server.slug, login: 'root', password, ip, ssh: ip && `ssh root@${ip}` }
}
