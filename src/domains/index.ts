import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'

const texts = () => import('./en.json')

/** Content of a dialog: shows the certificate of `domain`, says `close`. */
export const DomainsCommonSslCertificateInfoModal = defineAsyncComponent(
  withTexts(() => import('./DomainsCommonSslCertificateInfoModal.vue'), texts),
)

/** The lock beside a name in a list. */
export const SslMark = defineAsyncComponent(withTexts(() => import('./SslMark.vue'), texts))

export { DomainExpireStatus, EMPTY_DOMAIN, type Domain, type Subdomain } from './domainModel'
export {
  isDomainExcludedFromSelection,
  isTechnicalDomain,
  isValidWildcard,
  toDomainKey,
  toShownName,
} from './domainRules'
export { useDomainStore } from './domainStore'

/** The English of the stores' refusals, for a section that shows them: `withTexts(load, domainTexts)`. */
export { texts as domainTexts }

/** Content of a dialog: offers to publish the TXT record by which an outside service checks who owns a site. */
export const DnsAddTxtModal = defineAsyncComponent(withTexts(() => import('./dns/records/DnsAddTxtModal.vue'), texts))
export { isApex, type DnsNode } from './dns/dnsModel'
export { useDnsStore } from './dns/dnsStore'
export { DnsZoneRefusal, getDnsZoneErrorText } from './dns/refusals'
export {
  applyMailProviderRecords,
  MAIL_PROVIDER_MX_RECORDS,
  MailProvider,
  PROVIDER_NAME_SERVERS,
} from './dns/templates'
