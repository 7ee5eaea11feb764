/** What a name or a zone says by itself. Every function takes either spelling, ASCII or Unicode. */
import { settings } from '@/config'
import { toAsciiDomain, toShownName } from '@/core/text/domainNames'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import { priceIn } from '@/uikit/text/prices'

/** The form in which names are kept, compared and sent. */
export const toDomainKey = (name: string) => toAsciiDomain(name.toLowerCase())

export { toShownName }

/** All after the first dot, in Unicode: "рф", "spb.ru". */
export const zoneOf = (fqdn: string) => toShownName(fqdn.slice(fqdn.indexOf('.') + 1).toLowerCase())

const nationalZones = ['ru', 'рф', 'su'] // ru only
export const isNationalZone = (zone: string) => nationalZones.includes(toShownName(zone))

/** "*", or "*.shop.ru". */
export const isValidWildcard = (name: string) => name.trim().startsWith('*')

/** The provider's names for applications: no picker offers them. */
export const isDomainExcludedFromSelection = (name: string) =>
  Boolean(settings.applicationDomain) && toDomainKey(name).endsWith(`.${toDomainKey(settings.applicationDomain)}`)

/** A name that the provider has given the account; nobody registers or renews it. */
export const isTechnicalDomain = ({ fqdn, is_zorun }: { fqdn: string; is_zorun?: boolean }) =>
  Boolean(is_zorun) || isDomainExcludedFromSelection(fqdn)

/** Roubles for a year. */
export function getZonePrice(zone: Zone | null | undefined) {
  const prices = zone?.zone_price?.find(({ currency }) => currency === 'RUR')
  return {
    price: priceIn(prices, 'price'),
    priceIdn: priceIn(prices, 'price_idn'),
    renew: priceIn(prices, 'renew'),
    renewIdn: priceIn(prices, 'renew_idn'),
  }
}

/** For a year of this very name: one with letters beyond Latin has its own prices, where its zone takes such names. */
export function getNamePrice(fqdn: string, zone: Zone | null | undefined) {
  const { price, priceIdn, renew, renewIdn } = getZonePrice(zone)
  const isInternational = zone?.is_idn && toDomainKey(fqdn).startsWith('xn--')
  return isInternational ? { price: priceIdn, renew: renewIdn } : { price, renew }
}
