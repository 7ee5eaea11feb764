/** The zones that the provider knows. */
import { toAsciiDomain } from '@/core/text/domainNames'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'

/** Names below these can be added to an account. */
export const addZones = ['ru', 'рф', 'su', 'com', 'org', 'net', 'online', 'дети', 'spb.ru', 'example'].map(
  (zone, index) => ({ id: index + 1, zone }),
)

const zone = (name: string, price: number, renew: number, facts: Partial<Zone>): Zone => ({
  name: toAsciiDomain(name),
  min_period: 1,
  max_period: 10,
  transfer_available: true,
  zone_price: [
    { currency: 'USD', price: Math.ceil(price / 90), renew: Math.ceil(renew / 90) },
    { currency: 'RUR', price, renew, price_idn: facts.is_idn ? price : 0, renew_idn: facts.is_idn ? renew : 0 },
  ],
  ...facts,
})

/** Names below these the provider registers, renews and takes over. */
export const registerZones = [
  zone('ru', 199, 420, { type: 'CCTLD' }),
  zone('рф', 199, 420, { type: 'CCTLD', is_idn: true }),
  zone('com', 1_560, 1_790, { type: 'GTLD', is_idn: true, private_person: true }),
  zone('online', 290, 3_490, { type: 'GTLD', private_person: true, is_private_person_required: true }),
]

/** The longest that fits: "spb.ru" before "ru". */
export const addZoneOf = (fqdn: string) => addZones.findLast(({ zone }) => fqdn.endsWith(`.${toAsciiDomain(zone)}`))
export const registerZoneOf = (fqdn: string) => registerZones.find(({ name }) => fqdn.replace(/^[^.]+\./, '') === name)

export function pricesOf(zone: Zone) {
  const { price = 0, renew = 0 } = zone.zone_price!.find(({ currency }) => currency === 'RUR')!
  return { price, renew }
}
