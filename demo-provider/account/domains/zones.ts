/** The zones that the provider knows. */
import { toAsciiDomain } from '@/core/text/domainNames'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'

/** Names below these can be added to an account. */
export const addZones = [
  'ru',
  'рф',
  'su',
  'com',
  'org',
  'net',
  'online',
  'дети',
  'kz',
  'spb.ru',
  'example',
  'store',
  'site',
  'pro',
].map((zone, index) => ({ id: index + 1, zone }))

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
  zone('su', 590, 790, { type: 'CCTLD', is_idn: true }),
  zone('kz', 990, 990, { type: 'CCTLD' }),
  zone('рф', 199, 420, { type: 'CCTLD', is_idn: true }),
  zone('com', 1_560, 1_790, { type: 'GTLD', is_idn: true, private_person: true }),
  zone('online', 290, 3_490, { type: 'GTLD', private_person: true, is_private_person_required: true }),
  zone('org', 1_490, 1_690, { type: 'GTLD', is_idn: true, private_person: true }),
  zone('store', 949, 4_290, { type: 'GTLD', private_person: true }),
  zone('site', 240, 2_990, { type: 'GTLD', private_person: true }),
  // Dearer than any account's balance
  zone('pro', 190_000, 190_000, { type: 'GTLD', max_period: 2 }),
]

/** The longest that fits: "spb.ru" before "ru". */
export const addZoneOf = (fqdn: string) => addZones.findLast(({ zone }) => fqdn.endsWith(`.${toAsciiDomain(zone)}`))
export const registerZoneOf = (fqdn: string) => registerZones.find(({ name }) => fqdn.replace(/^[^.]+\./, '') === name)
export const isDelegationRequired = (fqdn: string) => registerZoneOf(fqdn)?.type === 'GTLD'

export function pricesOf(zone: Zone) {
  const { price = 0, renew = 0 } = zone.zone_price!.find(({ currency }) => currency === 'RUR')!
  return { price, renew }
}
