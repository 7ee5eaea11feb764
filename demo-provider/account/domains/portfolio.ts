/** The domains of a paid account beside those of its sites: one in every state. */
import type { DomainRecord } from '@/service-definitions/domains.legacy'
import { day } from '../../server/dates'

/** What the registry and the registrar know of a domain. */
export type Registration = Omit<DomainRecord, 'id' | 'fqdn' | 'tld_id' | 'subdomains' | 'ssl_status'>

/** The same as the panel's setting `nameServers` names by default. */
export const providerNameServers = ['zorun', 'zorun-dns', 'zorun-ru'].flatMap((name) => [
  `ns1.${name}.example`,
  `ns2.${name}.example`,
])
export const ourNameServers = () => providerNameServers.slice(0, 4).map((name) => ({ name }))
const otherNameServers = () => [{ name: 'ns1.other-host.example' }, { name: 'ns2.other-host.example' }]

/** Registered through the provider, for so many days more. */
export const registeredHere = (days: number, facts: Registration = {}): Registration => ({
  registered: true,
  registrar: 'zorun',
  whois_registrar: 'ZORUN-RU',
  is_our: true,
  dozuz: 1,
  ns: ourNameServers(),
  our_ns: true,
  is_verified: true,
  auto_prod: false,
  date_register: day(days - 730),
  date_expire: day(days),
  renew_availability: days <= 60 ? { status: 'available', period: 1 } : { status: 'unavailable' },
  ...facts,
})

export const registeredElsewhere = (facts: Registration = {}): Registration => ({
  registered: true,
  registrar: 'other',
  whois_registrar: 'RU-CENTER-RU',
  is_our: false,
  dozuz: 0,
  ns: ourNameServers(),
  our_ns: true,
  is_verified: true,
  ...facts,
})

export const portfolio = (login: string): Record<string, Registration> => ({
  [`studio-${login}.ru`]: registeredHere(240, { auto_prod: true }),
  [`пример-${login}.рф`]: registeredHere(150, { whois_registrar: 'ZORUN_RF' }),
  [`renew-${login}.ru`]: registeredHere(21),
  [`expired-${login}.ru`]: registeredHere(-9),
  [`global-${login}.com`]: registeredHere(90, {
    registrar: 'directi',
    whois_registrar: undefined,
    renew_availability: { status: 'available', period: 5 },
  }),
  [`prohibited-${login}.ru`]: registeredHere(35, { renew_availability: { status: 'prohibited' } }),
  [`stop-${login}.ru`]: registeredHere(48, { inStopList: true }),
  [`held-${login}.online`]: registeredHere(300, { is_client_hold: true, is_verified: false }),
  [`unverified-${login}.com`]: registeredHere(355, { is_verified: false, date_register: day(-1) }),
  [`undelegated-${login}.ru`]: registeredHere(200, { ns: otherNameServers(), our_ns: false }),
  [`gift-${login}.ru`]: registeredHere(180),
  [`transfer-${login}.ru`]: registeredElsewhere({ transfer_status: 'pending' }),
  [`outside-${login}.ru`]: registeredElsewhere({ date_expire: day(120), ns: otherNameServers(), our_ns: false }),
  [`blocked-${login}.com`]: registeredElsewhere({ domain_blocked: true }),
  [`annulled-${login}.ru`]: {
    registered: false,
    is_verified: true,
    register_order_stage: 'CANCEL',
    register_order_status: 'ERROR',
    order_comment: 'Паспортные данные не прошли проверку .\n\n\nДеньги возвращены на баланс.',
  },
  // Longer in ASCII than the 64 characters that a certificate's name may have.
  [`интернет-магазин-подарков-и-сувениров-${login}.рф`]: registeredElsewhere(),
})

/** Those of the account `cloud`, whose administrators the registrar keeps in the structured form. */
export const cloudPortfolio = (login: string): Record<string, Registration> =>
  Object.fromEntries(
    [`shop-${login}.ru`, `unchecked-${login}.ru`, `archive-${login}.su`, `firm-${login}.com`].map((name) => [
      name,
      registeredHere(200),
    ]),
  )

/** 45 of them, below `studio-<login>.ru`. */
export const studioSubdomains = [
  '_dmarc',
  '*',
  'почта',
  ...Array.from({ length: 42 }, (_, index) => `client${index + 1}`),
]
