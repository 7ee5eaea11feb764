import { toDomainKey } from '../../domainRules'
import { APEX } from '../dnsModel'

/** The node that a typed name means, with the zone's name behind it or without: "shop" and "Shop.пример.рф" are one. */
export function nodeNameOf(typed: string, origin: string) {
  const name = toDomainKey(typed.trim())
  const full = name.replace(/\.$/, '')
  if (full === origin) return APEX
  return full.endsWith(`.${origin}`) ? full.slice(0, -origin.length - 1) : name
}
