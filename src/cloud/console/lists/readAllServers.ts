import { createServiceClient } from '@/core/transport/clients'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'
import { readWhole } from './readWhole'

export const readAllServers = (options?: RequestOptions, filter?: string) =>
  readWhole(async (page) => {
    const reply = await createServiceClient(ManageServiceHttpClient).getList({ ...page, filter }, options)
    return { items: reply.vps ?? [], totalCount: reply.total_count ?? 0 }
  })
