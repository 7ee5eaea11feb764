import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'

const texts = () => import('./en.json')

/** Content of a dialog: shows the certificate of `domain`, says `close`. */
export const DomainsCommonSslCertificateInfoModal = defineAsyncComponent(
  withTexts(() => import('./certificates/DomainsCommonSslCertificateInfoModal.vue'), texts),
)

/** The lock beside a name in a list. */
export const SslMark = defineAsyncComponent(withTexts(() => import('./certificates/SslMark.vue'), texts))

export { EMPTY_DOMAIN, type Domain } from './domainModel'
export { isDomainExcludedFromSelection, toDomainKey } from './domainRules'
export { useDomainStore } from './domainStore'

/** The English of the stores' refusals, for a section that shows them: `withTexts(load, domainTexts)`. */
export { texts as domainTexts }

export { formatDnsRecordData, isApex, type DnsNode } from './dns/dnsModel'
export { useDnsStore } from './dns/dnsStore'
export { DnsZoneRefusal, getDnsZoneErrorText } from './dns/refusals'
export { applyMailProviderRecords, MAIL_PROVIDER_MX_RECORDS, MailProvider } from './dns/templates'
