import { afterLeadingRow, balancerListPath, isCloudPageOpen, readWhole, useCloudList } from '@/cloud/console'
import { ifSoon } from '@/core/async/ifSoon'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { unlessRefused } from '@/core/errors/refusals'
import { search } from '@/core/listLanguage'
import { matchesSearch } from '@/core/text/search'
import { createServiceClient } from '@/core/transport/clients'
import { BalancerServiceHttpClient } from '@/service-definitions/lb.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'
import { useVpsNetworkStore } from '../vpsNetworkStore'
import { addressRows, type AddressRow } from './addressRows'

/** The balancers' addresses. If they can't be read, a toast says so, and the servers' addresses still show. */
async function readBalancers(options: RequestOptions) {
  if (!(await isCloudPageOpen(balancerListPath))) return []
  try {
    const client = createServiceClient(BalancerServiceHttpClient)
    return await readWhole(async (page) => {
      const reply = await unlessRefused(client.getBalancerList(page, { ...options, timeout: 10_000 }))
      return { items: reply?.data?.balancer ?? [], totalCount: reply?.data?.total ?? 0 }
    })
  } catch (error) {
    GlobalErrorHandler.handleError(error)
    return []
  }
}

const matches = ({ balancer, ip }: AddressRow, text: string) =>
  ip.length > 0 && [balancer?.name, ...ip.map((line) => line.ip)].some((own) => matchesSearch(own, text))

export function useAddressList() {
  const store = useVpsNetworkStore()
  return useCloudList<AddressRow>({
    sort: { key: 'date_create', order: 'desc' },
    pageSize: 10,
    events: [
      { busTopic: 'vps', livePrefix: 'vps.' },
      { busTopic: 'network.ip', livePrefix: 'network.ip.' },
      { busTopic: 'lb', livePrefix: 'cloud.lb.' },
    ],
    async read({ offset, limit, sort, search: text }, options) {
      const filter = search(['display_name', 'ip'], text)
      const request = { ...afterLeadingRow(offset, limit), filter, sort: `${sort.key} ${sort.order}` }
      const [{ vps = [], total_count }, { additional_ip = [] }, balancers] = await Promise.all([
        createServiceClient(ManageServiceHttpClient).getList(request, options),
        store.loadFreeAddresses(),
        offset ? [] : readBalancers(options),
        ifSoon(store.loadNetworkPricing()),
      ])
      const rows = addressRows(() => store.networkPricing)
      const others = offset ? [] : [rows.ofFree(additional_ip), ...balancers.map(rows.ofBalancer)]
      const items = [...others.filter((row) => matches(row, text)), ...vps.map(rows.ofServer)]
      return { items, totalCount: total_count || items.length ? Number(total_count ?? 0) + 1 : 0 }
    },
  })
}
