import { isInterruption } from '@/core/errors/errorHandler'
import { AppError } from '@/core/errors/errors'
import { unlessDone } from '@/core/errors/lostReply'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { DomainLinkError, DomainLinkType, LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

async function add(fqdn: string) {
  const legacy = createServiceClient(LegacyDomainsClient)
  const { errors } = await legacy.addDomain({ list: [fqdn], linkType: DomainLinkType.NONE, target: null })
  await useCustomerStore().clearCache()
  if (Object.values(errors ?? {}).some((code) => Number(code) !== DomainLinkError.AlreadyAdded)) throw new AppError()
}

/** Only a domain of the account can be transferred: gives its record, and adds it where it is not there yet. */
export async function addDomainToAccount(name: string) {
  const store = useDomainStore()
  const fqdn = toDomainKey(name)
  const find = () => store.domains.find((domain) => domain.fqdn === fqdn)
  const isAdded = () => store.domainList.readNewest().then((all) => all.some((domain) => domain.fqdn === fqdn))
  try {
    if (!find()) await store.domainList.change(() => add(fqdn).catch(unlessDone<unknown>(isAdded)))
  } catch (error) {
    if (isInterruption(error)) throw error
    throw new AppError(t('При добавлении домена произошла ошибка. Пожалуйста, обратитесь в техническую поддержку.'))
  }
  const domain = find()
  if (!domain) throw new AppError()
  return domain
}
