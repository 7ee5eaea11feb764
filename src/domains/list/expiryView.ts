import { formatDate, isValidDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import { DomainRenewAvailability } from '@/service-definitions/domains.legacy'
import { daysUntilExpiry, DomainExpireStatus, type Domain } from '../domainModel'
import { isTechnicalDomain } from '../domainRules'
import { isGtldDomain } from '../renewal/renewalTerms'
import { isRenewable } from './domainFacts'

interface ExpiryView {
  color?: 'text-error' | 'text-warning'
  tooltip?: string
  /** Pressing the date starts a renewal. */
  renews: boolean
}

/** Some zones can be renewed all year: that is worth a colour only so near the end. */
const urgentDays = 60

function datesTooltip(domain: Domain) {
  const dates = [domain.date_register, domain.date_expire]
  if (isTechnicalDomain(domain) || !dates.every(isValidDate)) return undefined
  return t(
    'Зарегистрирован {0}, оплачен до {1}',
    dates.map((date) => formatDate(date, 'dd.MM.yyyy')),
  )
}

/** How a domain's expiry date looks, and what it does. */
export function expiryView(domain: Domain, zone: Zone | null | undefined): ExpiryView {
  if (!zone?.zone_price?.length || domain.expire_status === DomainExpireStatus.Default)
    return { tooltip: datesTooltip(domain), renews: false }

  const { status, period = 1 } = domain.renew_availability ?? {}
  const isExpired = domain.expire_status === DomainExpireStatus.Expired
  const isFarOff = isGtldDomain(domain) && daysUntilExpiry(domain) > urgentDays
  const renews = isRenewable(domain)

  function tooltip() {
    if (status === DomainRenewAvailability.Prohibited)
      return t('Домен с ограничениями.<br> Для продления обратитесь в поддержку').replace('<br>', '')
    if (isExpired) return t('Домен истек!')
    if (!renews) return datesTooltip(domain)
    return isFarOff && period > 1 ? t('Доступно продление на несколько лет') : t('Домен можно продлить')
  }
  const color = isExpired ? 'text-error' : 'text-warning'
  return { color: isFarOff ? undefined : color, tooltip: tooltip(), renews }
}
