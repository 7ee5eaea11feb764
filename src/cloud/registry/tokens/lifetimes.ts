import { dayMs, providerZone } from '@/core/constants'
import { providerDay } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { providerNow } from '@/core/transport/serverClock'
import type { AccountLimit, Token } from '@/service-definitions/registry.v1'
import { TOKEN_LIFETIME_PRESETS } from '../model/constants'
import { formatDay } from '../model/labels'

/** A number is so many days. */
export type Lifetime = number | 'never' | 'custom'

export function getTokenLifetimes(limits: AccountLimit): { value: Lifetime; label: string }[] {
  const longest = Number(limits.max_token_lifetime_days) || Infinity
  const labelOf = (days: number) =>
    days % 365 ? t('{n} день|{n} дня|{n} дней', days) : t('{n} год|{n} года|{n} лет', days / 365)
  return [
    ...TOKEN_LIFETIME_PRESETS.filter((days) => days <= longest).map((days) => ({ value: days, label: labelOf(days) })),
    ...(limits.never_expires_allowed ? [{ value: 'never' as const, label: t('Бессрочно') }] : []),
    { value: 'custom', label: t('Указать свой срок') },
  ]
}

/** The last second of a day that is written "31.12.2030", by the provider's clock. Nothing for a day that doesn't exist. */
export function parseLastDay(text: string) {
  const day = text.split('.').toReversed().join('-')
  const end = new Date(`${day}T23:59:59${providerZone}`)
  return /^[1-9]\d{3}-/.test(day) && providerDay(end) === day ? end : undefined
}

/** How far, in ms, a device's clock may be ahead of the service's. */
const clockErrorMs = 10 * 60_000

/** What a request says of the expiry. */
export function expiryOf(lifetime: Lifetime, lastDay: string, limits: AccountLimit) {
  if (lifetime === 'never') return { never_expires: true }
  if (lifetime === 'custom') return { expires_at: parseLastDay(lastDay)?.toISOString() }
  // The service refuses a moment more than the longest lifetime, by its own clock.
  const margin = lifetime === Number(limits.max_token_lifetime_days) ? clockErrorMs : 0
  return { expires_at: new Date(providerNow() + lifetime * dayMs - margin).toISOString() }
}

export function describeExpiry({ expires_at, status }: Token) {
  const plain = {
    value: expires_at ? formatDay(expires_at) : t('Бессрочно'),
    color: '',
    hint: t('Срок действия{#token}'),
  }
  if (!expires_at) return plain
  const daysLeft = Math.ceil((Date.parse(expires_at) - providerNow()) / dayMs)
  if (status === 'EXPIRED' || daysLeft <= 0)
    return { ...plain, color: 'text-error', hint: t('Срок действия истёк. По необходимости перевыпустите токен.') }
  if (!(daysLeft <= 7)) return plain
  const hint = t(
    'Срок действия заканчивается через {n} день. По необходимости перевыпустите токен.|Срок действия заканчивается через {n} дня. По необходимости перевыпустите токен.|Срок действия заканчивается через {n} дней. По необходимости перевыпустите токен.',
    daysLeft,
  )
  return { ...plain, color: 'text-warning', hint }
}
