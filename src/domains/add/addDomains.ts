import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyDomainsClient, type DomainLinkType } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

/** Answers with the names that were added and with the codes of those that were not, all in ASCII. */
export async function addDomains(names: string[], linkType: DomainLinkType, target: string | null = '') {
  const store = useDomainStore()
  async function send() {
    const request = { list: names.map(toDomainKey), linkType, target }
    const reply = await createServiceClient(LegacyDomainsClient).addDomain(request)
    const added = (reply?.result ?? []).map(({ fqdn }) => toDomainKey(fqdn))
    const refused = new Map(
      Object.entries(reply?.errors ?? {}).map(([name, code]) => [toDomainKey(name), Number(code)]),
    )
    return { outcome: added.length || refused.size ? { added, refused } : undefined }
  }
  const doubt = t('Ответ не получен, но домены могли быть добавлены. Проверьте их в списке')
  const outcome = await store.domainList.change(() => attempt(() => accept(send(), 'outcome'), { doubt }))
  void store.siteList.refresh()
  void useCustomerStore().reloadCustomer(true)
  return outcome
}
