/** Which domains the list shows, and in which order. */
import { isFeatureEnabled } from '@/core/features'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import {
  DomainRegisterOrderStage as Stage,
  DomainRegistrar,
  DomainTransferStatus,
  SslStatus,
} from '@/service-definitions/domains.legacy'
import type { Domain } from '../domainModel'
import { isTechnicalDomain } from '../domainRules'
import { canAutoRenew, hasOpenRegistrationOrder, isRestricted } from './domainFacts'

export const domainFilters = {
  all: () => true,
  ableToTransfer: (domain, zone) =>
    isFeatureEnabled('domain-registration') &&
    !domain.is_our &&
    !isTechnicalDomain(domain) &&
    domain.transfer_status !== DomainTransferStatus.New &&
    domain.transfer_status !== DomainTransferStatus.Pending &&
    !hasOpenRegistrationOrder(domain) &&
    !domain.inStopList &&
    Boolean(zone?.transfer_available),
  restricted: isRestricted,
  noSsl: (domain) => domain.ssl_status === SslStatus.None,
  transfering: (domain) => Boolean(domain.transfer_status),
  withAutoRenew: (domain) =>
    canAutoRenew(domain) && domain.transfer_status !== DomainTransferStatus.New && Boolean(domain.auto_prod),
} satisfies Record<string, (domain: Domain, zone: Zone | null | undefined) => boolean>
export type DomainFilter = keyof typeof domainFilters

export function dateExpireSort(domain: Domain) {
  if (domain.date_expire) return Date.parse(domain.date_expire)
  return isTechnicalDomain(domain) ? Infinity : null
}

export const registrarSort = ({ registrar, whois_registrar }: Domain) =>
  registrar === DomainRegistrar.Zorun ? 'A' : (whois_registrar || registrar || 'z').toLowerCase()

const awaitsConfirmation = ({ access_token, register_order_id, register_order_stage: stage }: Domain) =>
  Boolean(access_token || (register_order_id && (stage === Stage.Move || stage === Stage.Esia)))

function groupOf(domain: Domain) {
  if (domain.date_expire) return 0
  return isTechnicalDomain(domain) ? 2 : 1
}

const byName = (a: string, b: string) => Number(a > b) - Number(a < b)

/** What needs the customer soonest comes first. */
export function inDefaultOrder(domains: readonly Domain[]) {
  return domains
    .map((domain) => ({
      domain,
      waits: Number(awaitsConfirmation(domain)),
      group: groupOf(domain),
      expiry: Date.parse(domain.date_expire ?? '') || 0,
      registrar: registrarSort(domain),
    }))
    .sort((a, b) => b.waits - a.waits || a.group - b.group || a.expiry - b.expiry || byName(a.registrar, b.registrar))
    .map(({ domain }) => domain)
}
