import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { DomainLinkError, DomainLinkType } from '@/service-definitions/domains.legacy'
import { addDomains } from '../add/addDomains'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

/** Only a domain of the account can be transferred: gives its record, and adds it where it is not there yet. */
export async function addDomainToAccount(name: string) {
  const store = useDomainStore()
  const fqdn = toDomainKey(name)
  const find = () => store.domains.find((domain) => domain.fqdn === fqdn)
  async function add() {
    await store.domainList.ensure()
    if (find()) return
    const { refused } = await addDomains([fqdn], DomainLinkType.NONE, null)
    if ((refused.get(fqdn) ?? DomainLinkError.AlreadyAdded) !== DomainLinkError.AlreadyAdded) throw new AppError()
  }
  await attempt(add, {
    failure: t('При добавлении домена произошла ошибка. Пожалуйста, обратитесь в техническую поддержку.'),
    hidesReason: true,
  })
  const domain = find()
  if (!domain) throw new AppError()
  return domain
}
