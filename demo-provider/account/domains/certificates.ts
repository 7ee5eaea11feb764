/** Free certificates, bought ones and the customer's own. */
import { toUnicode } from '@/core/text/domainNames'
import { DomainDnsCheckError, type LetsEncryptReply, type SslType } from '@/service-definitions/domains.legacy'
import { day } from '../../server/dates'
import { startJob, type Job } from '../../server/jobs'
import { worldState, type World } from '../../server/world'
import { charge, customer, money } from '../customer'
import { dedicatedIps } from '../dedicatedIps'
import { announce, dedicatedIpPrice, findDomain, type HostedDomain } from '../hosting'
import { findByName, listOf, refusal, registrationOf, subdomainsOf, type DomainHandlers } from './records'
import { hasTrait, toKey } from './registry'

/**
 * Issues certificates for the account's domains and reports on them. A domain's ssl field holds
 * the state: free orders pass through a waiting value to a set one when a job of issueMs ends,
 * bought ones change when their job ends, and an uploaded one changes at once. orderFree serves
 * both the ordinary and the wildcard order, and freeOrders remembers its job so that a newer order
 * can cancel it and getLeStatus can ask about it. Changes of the state are followed by announce.
 */
const issueMs = 20_000
/** By the domain's name. */
const freeOrders = worldState(() => new Map<string, Job>())

/**
 * The order matters: the first trait found decides the error. A name with both malware and ipv6 is
 * refused with MalwareError.
 */
const checks = [
  ['malware', DomainDnsCheckError.MalwareError],
  ['elsewhere', DomainDnsCheckError.NotOurARecord],
  ['ipv6', DomainDnsCheckError.Ipv6Error],
  ['undelegated', DomainDnsCheckError.DelegateToZorunError],
] as const

/**
 * Checks everything before it changes any state, so a refused order leaves the domains and an
 * earlier job untouched.
 */
function orderFree(world: World, name: string, order: { isWildcard?: boolean; anyway?: boolean; below?: string[] }) {
  const refuse = (err_code: DomainDnsCheckError, domains?: string[]): LetsEncryptReply => ({
    result: 'error',
    err_code,
    domains: domains && [{ ip: customer(world).userIp, domains }],
  })
  const domain = findByName(world, name)
  // The main name and the chosen subdomains are checked together; one unknown or broken name
  // refuses the whole order.
  const names = [name, ...(order.below ?? [])].map(toKey)
  if (!domain || names.some((fqdn) => !findByName(world, fqdn) || hasTrait(fqdn, 'broken')))
    return refuse(DomainDnsCheckError.UnknownError)
  for (const [trait, code] of checks) {
    const failed = names.filter((fqdn) => hasTrait(fqdn, trait))
    // The flag anyway forgives only an address elsewhere; the other traits still refuse.
    if (failed.length && !(order.anyway && trait === 'elsewhere')) return refuse(code, failed.map(toUnicode))
  }
  // A wildcard is proved through the zone.
  if (order.isWildcard && !registrationOf(world, domain).our_ns)
    return refuse(DomainDnsCheckError.DelegateToZorunError, [toUnicode(domain.fqdn)])

  const below = subdomainsOf(world, domain)
  // A wildcard covers every subdomain, an ordinary order just those it names. With blog and test
  // below the domain and only blog named, test is left out.
  const covered = [domain, ...below.filter(({ fqdn }) => order.isWildcard || names.includes(fqdn))]
  // Clears the subdomains first, so those outside the new order end with none instead of the state
  // of an earlier certificate.
  for (const other of below) other.ssl = 'none'
  const set = (ssl: HostedDomain['ssl']) => {
    for (const each of covered) each.ssl = ssl
    announce(world)
  }
  set(order.isWildcard ? 'wle_wait' : 'le_wait')
  // Without this the job of an earlier order could still end and write its own final state over
  // the new one.
  freeOrders(world).get(domain.fqdn)?.cancel()
  freeOrders(world).set(
    domain.fqdn,
    startJob(world, issueMs, () => set(order.isWildcard ? 'wle_set' : 'le_set')),
  )
  return { result: 'success' } satisfies LetsEncryptReply
}

/**
 * The name with its prefix is the key by which buySslCertificate finds the type; visual_name is
 * the short form.
 */
const sslType = (id: number, name: string, price: number, physical = true): SslType => ({
  id,
  name: `GlobalSign ${name}`,
  visual_name: name,
  prices: [{ price }],
  physical,
})
const sslTypes = [
  sslType(94, 'AlphaSSL', 2_900),
  sslType(95, 'AlphaSSL Wildcard', 8_900),
  sslType(96, 'DV SSL', 6_500),
  sslType(97, 'OV SSL', 11_900, false),
  sslType(98, 'EV SSL', 24_900, false),
]

/**
 * Looks at the opening and closing lines, with words such as RSA allowed before the kind. A
 * missing text becomes an empty one and fails, and several certificates in a row pass as one
 * chain.
 */
const isPem = (text: string | undefined, kind: string) =>
  new RegExp(`^-----BEGIN [A-Z ]*${kind}-----[^]+-----END [A-Z ]*${kind}-----$`).test(text?.trim() ?? '')
const failure = (error: { type: string; code?: number; message?: string }, price?: number) => ({
  success: false,
  error,
  price,
})

export const certificateHandlers = {
  setLetsencryptSsl: ({ domain, subdomains }, world) => orderFree(world, domain, { below: listOf(subdomains) }),
  // The request carries its flags as text, hence the comparison with 'true'.
  setWildcardLE: ({ domain, onlySubdomains }, world) =>
    orderFree(world, domain, { isWildcard: true, anyway: onlySubdomains === 'true' }),
  getLeStatus: ({ domain }, world) => ({
    status: freeOrders(world).get(toKey(domain))?.isRunning ? 'processing' : 'none',
  }),
  getLeSubdomains({ domain: name }, world) {
    const domain = findByName(world, name)
    // The prefix le_ takes in waiting and issued certificates alike, but not the wildcard states,
    // which begin with wle_.
    const covered = domain ? subdomainsOf(world, domain).filter(({ ssl }) => ssl.startsWith('le_')) : []
    return covered.map(({ fqdn }) => toUnicode(fqdn))
  },
  getDedicatedIpList: (_, world) => dedicatedIps(world).list.map(({ address }) => address),

  getSslTypeList: () => Object.fromEntries(sslTypes.map((type) => [type.name, type])),
  getSslTypeFlipFormatted: () => Object.fromEntries(sslTypes.map(({ id, name }) => [name, id])),
  buySslCertificate({ person, order }, world) {
    const domain = findByName(world, order.fqdn)
    const type = sslTypes.find(({ name }) => name === order.subtype)
    if (!domain || !type) return failure({ type: 'validation', message: 'Unknown domain or certificate type' })
    // Of the five approval addresses this one has no mailbox.
    if (person.email?.startsWith('hostmaster@')) return failure({ type: 'email_not_exists' })
    const price = type.prices![0]!.price! + (order.buy_ip === 'true' ? dedicatedIpPrice : 0)
    // The payment comes before the job, so an order that can't be paid starts nothing. The refusal
    // carries the missing sum rounded up: a price of 2900 and a balance of 500.5 give 2400.
    if (!charge(world, price)) return failure({ type: 'balance' }, Math.ceil(price - money(world).balance))
    startJob(world, issueMs, () => {
      domain.ssl = 'set'
      announce(world)
    })
    return { success: true }
  },
  setSslCertificate({ fqdn, certificate, private_key, chain }, world) {
    const refuse = (code: number, message: string) => failure({ type: 'validation', code, message })
    const domain = findByName(world, fqdn)
    if (!domain) return refuse(1, 'Домен не найден')
    if (!isPem(certificate, 'CERTIFICATE')) return refuse(2, 'Не удалось прочитать сертификат')
    if (chain && !isPem(chain, 'CERTIFICATE')) return refuse(3, 'Не удалось прочитать цепочку сертификатов')
    if (!isPem(private_key, 'PRIVATE KEY')) return refuse(4, 'Приватный ключ не подходит к сертификату')
    // The chain is appended after the certificate. Without a chain the state is self_signed_set,
    // which is also what leaves out the www name in getDomainSslCertificateInfo.
    Object.assign(domain, {
      certificate: [certificate, chain].filter(Boolean).join('\n'),
      ssl: chain ? 'set' : 'self_signed_set',
    })
    announce(world)
    return { success: true }
  },

  getDomainSslCertificateInfo({ domain_id }, world, call) {
    const domain = findDomain(world, domain_id)
    // Free certificates have other states, so asking for one of them ends in a 404.
    if (!domain || !['set', 'self_signed_set'].includes(domain.ssl)) return call.fail(404)
    const line = 'MIIDazCCAlOgAwIBAgIUZorunDemoCertificate4kq9v2mXh0eQwDQYJKoZIhvcNAQEL'
    // A domain without a stored text gets a sample one. The dates move with today, 60 days back
    // and 305 ahead, a span of 365 days.
    return {
      certificate:
        domain.certificate ??
        ['-----BEGIN CERTIFICATE-----', ...Array(12).fill(line), '-----END CERTIFICATE-----'].join('\n'),
      cn: domain.fqdn,
      extension: domain.ssl === 'set' ? `www.${domain.fqdn}` : '',
      valid_from: `${day(-60)} 12:00:00`,
      valid_to: `${day(305)} 12:00:00`,
    }
  },
  forceHttps({ fqdn, mode }, world) {
    const domain = findByName(world, fqdn)
    // Only switching on needs an issued certificate; switching off is accepted in any ssl state.
    if (!domain || (mode === 'true' && ['none', 'le_wait', 'wle_wait'].includes(domain.ssl))) return refusal(1)
    domain.isHttpsForced = mode === 'true'
    announce(world)
    return { mode: domain.isHttpsForced }
  },
} satisfies DomainHandlers
