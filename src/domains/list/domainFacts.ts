/** What follows from a domain's record. */
import { isFeatureEnabled } from '@/core/features'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import {
  DomainRegisterOrderStage as Stage,
  DomainRegistrar,
  DomainRenewAvailability,
  DomainTransferStatus,
} from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { DomainExpireStatus, type Domain } from '../domainModel'
import { isNationalZone, isTechnicalDomain, zoneOf } from '../domainRules'

const isOneOf = (value: string | undefined, ...values: string[]) => values.some((other) => other === value)

export const mayManageDomains = () =>
  isFeatureEnabled('domain-management') || useCustomerStore().customer.hasFullPanelAccess()
export const isDomainManageable = (domain: Domain) =>
  mayManageDomains() && domain.transfer_status !== DomainTransferStatus.New

export const isRestricted = (domain: Domain) =>
  Boolean(domain.is_client_hold || !domain.is_verified || domain.inStopList)

// Registration

export const hasOpenRegistrationOrder = ({ register_order_stage: stage }: Domain) =>
  Boolean(stage) && !isOneOf(stage, Stage.Finish, Stage.Cancel)
export const hasRegistrationFailed = ({ register_order_stage: stage, register_order_status: status }: Domain) =>
  stage === Stage.Cancel || (stage === Stage.Registration && status === 'ERROR')
export const isRegistrationPending = (domain: Domain) => !domain.id || Boolean(domain.access_token)
/** The registration is with the registry, and the customer has nothing more to do. */
export const isRegistrationProcessing = ({ register_order_stage: stage, register_order_status: status }: Domain) =>
  (stage === Stage.Esia && status !== 'PENDING') || isOneOf(stage, Stage.Move, Stage.Registration)
export const isRegistrationInProgress = (domain: Domain) =>
  hasOpenRegistrationOrder(domain) && !domain.is_our && !isRegistrationPending(domain)
/** The administrator has to confirm who he is. */
export const isConfirmationRequired = (domain: Domain) =>
  Boolean(domain.access_token || domain.renew_esia_token) && !isRegistrationProcessing(domain)

export const isAtOutsideRegistrar = (domain: Domain) =>
  !isTechnicalDomain(domain) &&
  domain.registrar !== DomainRegistrar.Zorun &&
  !isRegistrationInProgress(domain) &&
  !(domain.registrar === DomainRegistrar.Directi && domain.is_our)

// Renewal

export const isRenewalRunning = ({ renew_order_status: status, renew_esia_token, is_our }: Domain) =>
  Boolean(is_our && status && (status !== 'esia' || !renew_esia_token))
export const isRenewable = (domain: Domain) =>
  domain.renew_availability?.status === DomainRenewAvailability.Available &&
  !domain.inStopList &&
  !isRenewalRunning(domain)
/** Due or expired, and not to be renewed in the panel. Nobody renews a name of the stop list. */
export const needsSupportToRenew = (domain: Domain) =>
  Boolean(domain.is_our) &&
  domain.expire_status !== DomainExpireStatus.Default &&
  domain.renew_availability?.status !== DomainRenewAvailability.Available &&
  !domain.inStopList &&
  !isRenewalRunning(domain)
export const canAutoRenew = (domain: Domain) =>
  Boolean(domain.is_our && domain.date_expire && domain.r_status !== 'not_active' && !domain.inStopList) &&
  (domain.auto_prod || !needsSupportToRenew(domain)) // one that is on can still be turned off

// Transfer to the provider's registrar

export const isTransferRunning = ({ transfer_status }: Domain) =>
  isOneOf(transfer_status, DomainTransferStatus.New, DomainTransferStatus.Pending, DomainTransferStatus.Validation)

function isHeldByProvider({ fqdn, registrar, whois_registrar }: Domain) {
  const { Zorun, Directi, R01, Nicru } = DomainRegistrar
  if (isOneOf(whois_registrar, 'ZORUN-RU', 'ZORUN_RF', 'ZORUN-SU')) return true
  return isNationalZone(zoneOf(fqdn)) ? registrar === Zorun : isOneOf(registrar, Zorun, Directi, R01, Nicru)
}

/** The name stands on the account, but nobody has registered it. */
export const isFree = (domain: Domain) =>
  domain.registered === false &&
  !isTechnicalDomain(domain) &&
  !isRegistrationPending(domain) &&
  !hasOpenRegistrationOrder(domain)

export const canTransfer = (domain: Domain, zone: Zone | null | undefined) =>
  Boolean(zone?.transfer_available) &&
  domain.registered !== false &&
  !domain.inStopList &&
  !isTechnicalDomain(domain) &&
  !isTransferRunning(domain) &&
  !hasOpenRegistrationOrder(domain) &&
  !isHeldByProvider(domain)
