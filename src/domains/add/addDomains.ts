import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { DomainLinkError, LegacyDomainsClient, type DomainLinkType } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { indexDomains, type Domain } from '../domainModel'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

/** Answers with the names that were added and with the codes of those that were not, all in ASCII. */
export async function addDomains(names: string[], linkType: DomainLinkType, target: string | null = '') {
  const store = useDomainStore()
  const list = names.map(toDomainKey)
  async function send() {
    const reply = await createServiceClient(LegacyDomainsClient).addDomain({ list, linkType, target })
    const added = (reply?.result ?? []).map(({ fqdn }) => toDomainKey(fqdn))
    const refused = new Map(
      Object.entries(reply?.errors ?? {}).map(([name, code]) => [toDomainKey(name), Number(code)]),
    )
    return { outcome: added.length || refused.size ? { added, refused } : undefined }
  }
  const missing = store.domainList.isLoaded ? list.filter((fqdn) => !store.getDomainByFqdn(fqdn)) : []
  /** The list doesn't tell why a name is not in it: that one stays in the form, with the general reason. */
  function findAdded(all: Domain[]) {
    const { byFqdn } = indexDomains(all)
    const added = missing.filter((fqdn) => byFqdn.has(fqdn))
    const reasonOf = (fqdn: string): number =>
      missing.includes(fqdn) ? DomainLinkError.CantAdd : DomainLinkError.AlreadyAdded
    const refused = new Map(list.filter((fqdn) => !added.includes(fqdn)).map((fqdn) => [fqdn, reasonOf(fqdn)]))
    return added.length > 0 && { added, refused }
  }
  const outcome = await store.domainList.change(() =>
    accept(send(), 'outcome').catch(store.domainList.unlessShown(findAdded)),
  )
  void store.siteList.refresh()
  void useCustomerStore().reloadCustomer(true)
  return outcome
}
