import { formatDate, providerDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import { formatRoubles } from '@/uikit/text/roubles'
import { DomainExpireStatus, type Domain } from '../domainModel'
import { getNamePrice, zoneOf } from '../domainRules'
import { useDomainStore } from '../domainStore'

/** In these zones the registry tells for each domain how many more years it takes. */
export const isGtldDomain = ({ fqdn }: Domain) => ['com', 'net', 'pro', 'org', 'site'].includes(zoneOf(fqdn))

/** The zone's list price, in words; empty where it names none. What a domain really costs is asked for when it is renewed. */
export function renewalPrice(fqdn: string) {
  const { renew } = getNamePrice(fqdn, useDomainStore().findRegisterZone(zoneOf(fqdn)))
  return renew ? t('прайс зоны: {0}/год', [formatRoubles(renew, { trailingZero: false })]) : ''
}

/** For how many years a domain can be renewed. */
export function renewalTerms(domain: Domain, zone: Zone) {
  const isExpired = domain.expire_status === DomainExpireStatus.Expired
  const isGtld = isGtldDomain(domain)
  const zoneYears = zone.max_period || 1
  const domainYears = domain.renew_availability?.period

  const firstPeriod = zone.min_period || 1
  const hasChoice = (zoneYears > 1 && !isGtld) || (domainYears ?? 1) > 1
  // The year that is still running counts towards the zone's longest term.
  const allowed = isGtld ? domainYears : zoneYears - (isExpired ? 0 : 1)
  const longest = Math.max(allowed ?? 1, firstPeriod)

  const thisYear = providerDate().getFullYear()
  const yearsSinceExpiry = isExpired ? thisYear - Number(formatDate(domain.date_expire, 'yyyy')) : 0
  const transferDay = `${thisYear + 1 - yearsSinceExpiry}-${formatDate(domain.date_expire, 'MM-dd')}`

  return {
    firstPeriod,
    /** None where there is no choice. */
    periods: hasChoice ? Array.from({ length: longest }, (_, index) => index + 1) : [],
    /** A domain that is paid as far as can be has no room for the year that a transfer adds … */
    isMaxTerm: (period: number) => (hasChoice ? period === longest : isGtld && domainYears === 1),
    /** … until this day. */
    transferDate: formatDate(transferDay, 'dd.MM.yyyy'),
  }
}
