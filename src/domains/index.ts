import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'

const texts = () => import('./en.json')

/** Content of a dialog: shows the certificate of `domain`, says `close`. */
export const DomainsCommonSslCertificateInfoModal = defineAsyncComponent(
  withTexts(() => import('./DomainsCommonSslCertificateInfoModal.vue'), texts),
)

export { DomainExpireStatus, EMPTY_DOMAIN, type Domain, type Subdomain } from './domainModel'
export {
  isDomainExcludedFromSelection,
  isTechnicalDomain,
  isValidWildcard,
  toDomainKey,
  toShownName,
} from './domainRules'
export { useDomainStore } from './domainStore'
