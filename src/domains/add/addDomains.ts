import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyDomainsClient, type DomainLinkType } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

/** Answers with the names that were added and with the codes of those that were not, all in ASCII. */
export async function addDomains(names: string[], linkType: DomainLinkType, target = '') {
  const store = useDomainStore()
  const outcome = await store.domainList.change(async () => {
    const list = names.map(toDomainKey)
    const { result, errors } = await createServiceClient(LegacyDomainsClient).addDomain({ list, linkType, target })
    const added = (result ?? []).map(({ fqdn }) => toDomainKey(fqdn))
    const refused = new Map(Object.entries(errors ?? {}).map(([name, code]) => [toDomainKey(name), Number(code)]))
    if (!added.length && !refused.size) throw new RefusalError()
    return { added, refused }
  })
  void store.siteList.refresh()
  void useCustomerStore().reloadCustomer(true)
  return outcome
}
