/** The domains section of the older panel. */
import { toAsciiDomain } from '@/core/text/domainNames'
import {
  DomainLinkError,
  DomainMoveOrderError,
  LegacyDomainsClient,
  type DomainMoveOrder,
  type DomainRecord,
} from '@/service-definitions/domains.legacy'
import { customer } from '../account/customer'
import { checkCode, sendCode, spendCode } from '../account/codes'
import { day } from '../server/dates'
import { startJob } from '../server/jobs'
import {
  addSite,
  announce,
  applicationDomain,
  findSite,
  hosting,
  newDomain,
  type HostedDomain,
} from '../account/hosting'
import { implement } from '../server/implement'
import { nextId, worldOf, worldState, type World } from '../server/world'

const zones = ['ru', 'рф', 'su', 'com', 'org', 'example'].map((zone, index) => ({ id: index + 1, zone }))
const nameServers = ['ns1.zorun.example', 'ns2.zorun.example']

const renewedByItself = worldState(() => new Set<number>())
const moveOrders = worldState<DomainMoveOrder[]>(() => [])

const findByName = (world: World, fqdn: string) =>
  hosting(world).domains.find((domain) => domain.fqdn === toAsciiDomain(fqdn.trim().toLowerCase()))

/** A name below another one of the account is that domain's subdomain. */
const parentOf = ({ fqdn }: HostedDomain, all: HostedDomain[]) => all.find((other) => fqdn.endsWith(`.${other.fqdn}`))

function domainRecords(world: World): DomainRecord[] {
  const all = hosting(world).domains
  const parents = new Map(all.map((domain) => [domain, parentOf(domain, all)]))
  return all
    .filter((domain) => !parents.get(domain))
    .map((domain) => ({
      id: domain.id,
      fqdn: domain.fqdn,
      tld_id: zones.find(({ zone }) => domain.fqdn.endsWith(`.${toAsciiDomain(zone)}`))?.id,
      subdomains: all
        .filter((other) => parents.get(other) === domain)
        .map(({ id, fqdn, ssl }) => ({ id, fqdn: fqdn.slice(0, -domain.fqdn.length - 1), ssl_status: ssl })),
      ssl_status: domain.ssl,
      ns: nameServers,
      our_ns: true,
      registered: true,
      registrar: 'zorun',
      is_our: true,
      is_zorun: domain.fqdn.endsWith(`.${applicationDomain}`) || domain.fqdn === customer(world).accountHost,
      auto_prod: renewedByItself(world).has(domain.id),
      date_register: day(-400),
      date_expire: day(330),
      renew_availability: { status: 'unavailable' },
      move_order_id: moveOrders(world).find((order) => order.domain === domain.fqdn)?.params.orderID,
    }))
}

const issueMs = 15_000
/** The free authority takes a while. */
function orderCertificate(world: World, names: string[], isWildcard: boolean) {
  const domains = names.map((name) => findByName(world, name))
  if (!domains.length || !domains.every((domain) => domain?.siteId)) return { result: 'error', err_code: 1 } as const
  for (const domain of domains as HostedDomain[]) {
    domain.ssl = isWildcard ? 'wle_wait' : 'le_wait'
    startJob(world, issueMs, () => {
      domain.ssl = isWildcard ? 'wle_set' : 'le_set'
      announce(world)
    })
  }
  return { result: 'success', domains: names } as const
}

/** Refusals of the older panel carry a number. */
const refusal = (error_code: number) => ({ error_code }) as never

const verifyCheck = (world: World, purpose: string, refused: number) =>
  sendCode(world, purpose, customer(world).phone) ? { verified: false, codeLength: 6 } : refusal(refused)
function verifyConfirm(world: World, purpose: string, code: string) {
  const result = checkCode(world, purpose, code)
  if (result !== 'right') return refusal({ wrong: 16012, expired: 16013, limit: 16014 }[result])
  spendCode(world, purpose)
  return {}
}

const texts = (value: string | string[] | undefined) => (value === undefined ? [] : [value].flat())

export default implement(LegacyDomainsClient, {
  loadAddZones: () => zones,
  loadDomains: (_, world) => domainRecords(world),
  checkDomainTransferAvailable: ({ fqdn }, world) =>
    findByName(world, fqdn) ? { code: 1 } : { result: 'success', registrar: 'r01' },
  getWhoisByFqdn: ({ fqdn }, world) => (findByName(world, texts(fqdn)[0] ?? '') ? [{ registrar: 'zorun' }] : []),
  isSimplifyTransfer: () => false,

  addDomain({ list, linkType, target }, world) {
    const own = hosting(world)
    const errors: Record<string, (typeof DomainLinkError)[keyof typeof DomainLinkError]> = {}
    const result = texts(list).flatMap((name) => {
      const ascii = toAsciiDomain(name.trim().toLowerCase())
      const refuse = (error: keyof typeof DomainLinkError) => {
        errors[name] = DomainLinkError[error]
        return []
      }
      if (!/^(\*\.)?([a-z\d-]+\.)+[a-z\d-]+$/.test(ascii)) return refuse('LinkError')
      if (findByName(world, ascii)) return refuse('AlreadyAdded')
      const path = linkType === 'each_new_site' ? ascii : linkType === 'site_path' ? target : undefined
      const made = path && (own.sites.find((site) => site.name === path) ?? addSite(world, path))
      if (typeof made === 'string' && made) return refuse('SiteAmountError')
      const site = linkType === 'site_id' ? findSite(world, target) : made || undefined
      own.domains.push(newDomain(ascii, { siteId: site?.id }))
      return { fqdn: ascii }
    })
    announce(world)
    return { result, errors }
  },
  deleteDomain({ id }, world) {
    const own = hosting(world)
    const left = own.domains.filter((domain) => String(domain.id) !== id)
    const answer = left.length < own.domains.length
    own.domains = left
    announce(world)
    return { answer }
  },
  isRegisterAvailable: ({ fqdn }, world) => ({
    on_this_account: Boolean(findByName(world, fqdn)),
    is_registered: Boolean(findByName(world, fqdn)),
    is_delegation_required: true,
    pay_type: 1,
  }),
  setAutoRenew({ id, status }, world) {
    if (status === '1') renewedByItself(world).add(Number(id))
    else renewedByItself(world).delete(Number(id))
    return { status: status === '1' ? 1 : 0 }
  },

  createMoveOrder({ fullFqdn, custLogin, withSubdomain, withEmail }, world) {
    const refuse = (error: keyof typeof DomainMoveOrderError) => ({ error: DomainMoveOrderError[error] })
    const domain = findByName(world, fullFqdn)
    if (!domain) return refuse('ERROR_DOMAIN_NOT_FOUND')
    if (custLogin === world.login) return refuse('ERROR_CANNOT_MOVE_TO_SELF')
    if (!worldOf(custLogin)) return refuse('ERROR_CUSTOMER_NOT_FOUND')
    if (moveOrders(world).some((order) => order.domain === domain.fqdn)) return refuse('ERROR_SAME_ORDER_EXISTS')
    const params = {
      orderID: nextId(),
      stage: 'unconfirmed',
      from: world.login,
      to: custLogin,
      withSubdomains: withSubdomain === '1',
      withEmail: withEmail === '1',
    }
    moveOrders(world).push({ domain: domain.fqdn, params })
    return { error: 0, order: { params } }
  },
  getMoveOrders: (_, world) => moveOrders(world),
  cancelMoveOrder: ({ orderID }, world) => endMoveOrder(world, orderID),
  acceptMoveOrder: ({ orderID }, world) => endMoveOrder(world, orderID),

  getServicesPrice: () => ({ zorun: { registrar: 'zorun', price: 500 } }),
  createServiceOrder: () => ({ error: { code: 11 } }),
  getServicesPerson: (_, world) => [
    { id: 1, postcode: '190000', address_ru: customer(world).postalAddress, fio_ru: customer(world).fullName },
  ],
  loadPersonControls: () => [],
  validatePersonControl: () => ({}),
  updatePersonControl: () => ({}),
  getPersonUpdateProhibitions: () => ({}),
  hiddenPersonVerifyCheck: ({ fqdn }, world) => verifyCheck(world, `owner of ${fqdn}`, 16003),
  hiddenPersonVerifyConfirm: ({ fqdn, code }, world) => verifyConfirm(world, `owner of ${fqdn}`, code),
  domainPersonVerifyCheck: (_, world) => verifyCheck(world, 'registrant', 16003),
  domainPersonVerifyConfirm: ({ code }, world) => verifyConfirm(world, 'registrant', code),

  getSiteList: (_, world) => ({ sites: hosting(world).sites.map(({ id, name }) => ({ id, path: name })) }),
  getDedicatedIpList: () => [],
  getDomainSslCertificateInfo({ domain_id }, world, call) {
    const domain = hosting(world).domains.find(({ id }) => String(id) === domain_id)
    if (!domain || !['set', 'self_signed_set'].includes(domain.ssl)) return call.fail(404)
    const line = 'MIIDazCCAlOgAwIBAgIUZorunDemoCertificate4kq9v2mXh0eQwDQYJKoZIhvcNAQEL'
    return {
      certificate: ['-----BEGIN CERTIFICATE-----', ...Array(12).fill(line), '-----END CERTIFICATE-----'].join('\n'),
      cn: domain.fqdn,
      extension: domain.ssl === 'set' ? `www.${domain.fqdn}` : '',
      valid_from: `${day(-60)} 12:00:00`,
      valid_to: `${day(305)} 12:00:00`,
    }
  },
  getLeSubdomains: ({ domain }, world) =>
    hosting(world)
      .domains.filter(({ fqdn }) => fqdn.endsWith(`.${domain}`))
      .map(({ fqdn }) => fqdn),
  getLeStatus: ({ domain }, world) => ({ status: findByName(world, domain)?.ssl ?? 'none' }),
  setLetsencryptSsl: ({ domain, subdomains }, world) => orderCertificate(world, [domain, ...texts(subdomains)], false),
  setWildcardLE: ({ domain }, world) => orderCertificate(world, [domain], true),
  getSslTypeList: () => ({}),
  getSslTypeFlipFormatted: () => ({}),
  setSslCertificate: () => ({ success: false, error: { type: 'certificate', code: 1, message: 'INVALID' } }),
  buySslCertificate: () => ({ success: false, price: 3_000, error: { type: 'money', message: 'MONEY_NOT_ENOUGH' } }),

  forceHttps({ fqdn, mode }, world) {
    const domain = findByName(world, fqdn)
    if (!domain || ['none', 'le_wait', 'wle_wait'].includes(domain.ssl)) return refusal(1)
    domain.isHttpsForced = mode === 'true'
    announce(world)
    return { mode: domain.isHttpsForced }
  },
})

function endMoveOrder(world: World, orderId: string) {
  const orders = moveOrders(world)
  const index = orders.findIndex(({ params }) => String(params.orderID) === orderId)
  if (index >= 0) orders.splice(index, 1)
  return {}
}
