import { isFeatureEnabled } from '@/core/features'
import { DomainRegistrar } from '@/service-definitions/domains.legacy'
import { DomainExpireStatus, type Domain } from '../../domainModel'
import { isNationalZone, zoneOf } from '../../domainRules'

/** What the customer may do with a domain's name servers. */
export function nameServerConditions(domain: Domain, { whoisFailed = false, isDev = false } = {}) {
  const isInForce = Boolean(domain.registered) && domain.expire_status !== DomainExpireStatus.Expired
  const isOwnNational = domain.registrar === DomainRegistrar.Zorun && isNationalZone(zoneOf(domain.fqdn))

  const canEditNs = !whoisFailed && isInForce && Boolean(domain.dozuz && domain.is_our)
  const canDelegateToProvider = canEditNs && !domain.our_ns
  const undelegatedFlowEnabled = isDev && isOwnNational && isInForce && domain.ns?.length === 0
  const registrarLocked = isOwnNational && !isFeatureEnabled('domain-management')
  return {
    undelegatedFlowEnabled,
    nsEditAllowed: canEditNs && !registrarLocked && !(undelegatedFlowEnabled && canDelegateToProvider),
  }
}
