/** The hosting account itself: its sites, the domains that lead to them, its FTP accounts. All sections count from here. */
import { toAsciiDomain } from '@/core/text/domainNames'
import type { SslStatus } from '@/service-definitions/domains.legacy'
import type { PhpDirectiveValue, Site } from '@/service-definitions/siteProtected.v1'
import { customer, customerFacts } from './customer'
import { cloudPortfolio, portfolio, studioSubdomains } from './domains/portfolio'
import { sendEvent } from '../server/live'
import { nextId, worldState, type World } from '../server/world'

export interface HostedSite {
  id: number
  /** Its directory below the home directory; visitors get what lies in `public_html` there. */
  name: string
  /** When the customer made it, if he did: backups from before don't hold it. */
  madeAt?: number
}
export interface HostedDomain {
  id: number
  /** In ASCII. */
  fqdn: string
  /** Absent: no site answers for it. */
  siteId?: number
  /** Empty: no PHP. */
  phpVersion: string
  isCgi: boolean
  directives: PhpDirectiveValue[]
  ssl: SslStatus
  /** The customer's own, as he has brought it. */
  certificate?: string
  isHttpsForced: boolean
  isHttp2: boolean
  isRedisSession: boolean
  /** A template that restricts the domain, by name. */
  nginxTemplate?: string
  /** Sending of mail: closed to the whole domain or to one of its mailboxes. */
  smtpBlock?: 'domain' | 'mailbox'
}
export interface HostedFtpAccount {
  id: number
  login: string
  /** Its home directory; "/" is that of the whole account. */
  path: string
  hasSsh: boolean
}
interface Hosting {
  sites: HostedSite[]
  domains: HostedDomain[]
  /** Directories of the home directory, beside those of the sites. */
  directories: string[]
  /** Made further inside, as paths: "backup/2026". */
  folders: string[]
  ftp: HostedFtpAccount[]
}

/** A technical name under which the provider shows sites that have no domain yet. */
export const applicationDomain = 'zorun-apps.example'

/** Roubles a year. */
export const dedicatedIpPrice = 1_800

export const newDomain = (fqdn: string, facts: Partial<HostedDomain> = {}): HostedDomain => ({
  id: nextId(),
  fqdn: toAsciiDomain(fqdn),
  phpVersion: '8.3',
  isCgi: false,
  directives: [],
  ssl: 'none',
  isHttpsForced: false,
  isHttp2: false,
  isRedisSession: false,
  ...facts,
})

type Plan = Record<string, Record<string, Partial<HostedDomain>>>

function build(plan: Plan, unlinked: string[] = []): Pick<Hosting, 'sites' | 'domains'> {
  const sites = Object.keys(plan).map((name) => ({ id: nextId(), name }))
  const domains = sites.flatMap(({ id, name }) =>
    Object.entries(plan[name]!).map(([fqdn, facts]) => newDomain(fqdn, { siteId: id, ...facts })),
  )
  return { sites, domains: [...domains, ...unlinked.map((fqdn) => newDomain(fqdn))] }
}

const cities =
  'moskva spb kazan omsk samara ufa perm volgograd krasnodar saratov tyumen tolyatti izhevsk barnaul irkutsk ' +
  'khabarovsk yaroslavl vladivostok tomsk orenburg kemerovo ryazan astrakhan penza lipetsk tula kirov sochi kursk'
const franchise = (domain: string, facts: Partial<HostedDomain>) =>
  Object.fromEntries([domain, ...cities.split(' ').map((city) => `${city}.${domain}`)].map((name) => [name, facts]))

/** Paid hosting comes with a domain in every state. */
export const hasPortfolio = (world: World) =>
  world.kind !== 'agency' && !['cloud', 'free'].includes(customer(world).plan.group)

/** A site of every kind. */
function paidHosting({ login, kind }: World, accountHost: string) {
  const isRestricted = kind === 'demo' || kind === 'trouble'
  const built = build(
    {
      [accountHost]: { [accountHost]: {} },
      [`shop-${login}.example`]: {
        [`shop-${login}.example`]: { ssl: 'set', isHttpsForced: true, isHttp2: true },
        [`www.shop-${login}.example`]: { ssl: 'set', isHttpsForced: true, isHttp2: true },
        [`магазин-${login}.рф`]: { phpVersion: '8.1' },
      },
      [`blog-${login}.example`]: {
        [`blog-${login}.example`]: {
          ssl: 'le_set',
          phpVersion: '7.4',
          directives: [
            { name: 'memory_limit', value: '512M' },
            { name: 'display_errors', value: 'Off' },
          ],
        },
      },
      franchise: franchise(`franchise-${login}.example`, { ssl: 'wle_set' }),
      landing: {},
      docs: { [`docs-${login}.example`]: { phpVersion: '', ssl: 'self_signed_set' } },
      forum: {
        [`forum-${login}.example`]: {
          phpVersion: '5.4',
          isCgi: true,
          nginxTemplate: isRestricted ? 'overloaded' : undefined,
        },
        [`old-forum-${login}.example`]: { phpVersion: '5.6', smtpBlock: isRestricted ? 'mailbox' : undefined },
      },
      'new-shop': {
        [`new-${login}.example`]: { ssl: 'le_wait' },
        [`sale-${login}.example`]: { ssl: 'wle_wait' },
      },
    },
    [
      `promo-${login}.example`,
      `архив-${login}.рф`,
      `events-${login}.example`,
      `gratis-${login}.tk`,
      `${login}.${applicationDomain}`,
      ...Object.keys(portfolio(login)),
      ...studioSubdomains.map((label) => `${label}.studio-${login}.ru`),
    ],
  )
  if (kind === 'demo')
    for (const domain of built.domains.filter(({ fqdn }) => fqdn.includes('franchise')).slice(0, 7))
      domain.isRedisSession = true
  built.domains.push(newDomain(`mailing-${login}.example`, { smtpBlock: isRestricted ? 'domain' : undefined }))
  return built
}

/** An agency's account: 300 sites, every twelfth with 30 domains, and 700 domains in reserve. */
const manySites = (accountHost: string) =>
  build(
    Object.fromEntries(
      Array.from({ length: 300 }, (_, index) => {
        const domain = index ? `client${index}.example` : accountHost
        return [domain, index % 12 === 5 ? franchise(domain, { ssl: 'wle_set' }) : { [domain]: { ssl: 'le_set' } }]
      }),
    ),
    Array.from({ length: 700 }, (_, index) => `reserve${index + 1}.ru`),
  )

const ftpAccount = (login: string, path: string, hasSsh = false) => ({ id: nextId(), login, path, hasSsh })

export const hosting = worldState<Hosting>((world) => {
  const { plan, accountHost } = customer(world)
  const { login, kind } = world
  const own = { [accountHost]: { [accountHost]: {} } }
  if (plan.group === 'cloud') {
    const registered = kind === 'cloud' ? Object.keys(cloudPortfolio(login)) : []
    return { ...build({}, [`cloud-${login}.example`, ...registered]), directories: [], folders: [], ftp: [] }
  }
  if (plan.group === 'free')
    return {
      ...build(own),
      directories: ['backup'],
      folders: [],
      ftp: [ftpAccount(`${login}_site`, `/${accountHost}/public_html`)],
    }
  return {
    ...(kind === 'agency' ? manySites(accountHost) : paidHosting(world, accountHost)),
    directories: ['backup', 'staging', 'uploads'],
    folders: ['backup/2026'],
    ftp: [
      ftpAccount(`${login}_shop`, `/shop-${login}.example/public_html`, true),
      ftpAccount(`${login}_manager`, `/shop-${login}.example/public_html`),
      ftpAccount(`${login}_designer`, `/shop-${login}.example/public_html/images`),
      ftpAccount(`${login}_backup`, '/backup/2026', true),
      ftpAccount(`${login}_admin`, '/'),
    ],
  }
})

customerFacts((world) => {
  const { sites, domains } = hosting(world)
  return {
    usage: { sites: sites.length, domains: domains.length },
    warnings: {
      nginxRestrictions: domains.some(({ nginxTemplate }) => nginxTemplate),
      smtpBlocked: domains.some(({ smtpBlock }) => smtpBlock),
    },
  }
})

/** Absent for an id that the account does not have; ids arrive as text. */
export const findSite = (world: World, id: unknown) =>
  hosting(world).sites.find((site) => String(site.id) === String(id))
export const findDomain = (world: World, id: unknown) =>
  hosting(world).domains.find((domain) => String(domain.id) === String(id))
export const domainsOf = (world: World, site: HostedSite) =>
  hosting(world).domains.filter(({ siteId }) => siteId === site.id)

export const toSite = (world: World, site: HostedSite): Site => ({
  id: site.id,
  name: site.name,
  doc_root: `${site.name}/public_html`,
  domains: domainsOf(world, site).map((domain) => ({
    id: domain.id,
    fqdn: domain.fqdn,
    php_version: domain.phpVersion,
    ssl_status: domain.ssl,
    nginx_template: domain.nginxTemplate,
    redis_session: domain.isRedisSession,
  })),
})

export const hasSiteLeft = (world: World) => hosting(world).sites.length < (customer(world).plan.sites ?? Infinity)

/** The site, or why the account can't have it. */
export function addSite(world: World, name: string): HostedSite | 'taken' | 'limit' | 'name' {
  const own = hosting(world)
  if (!/^(?!\.)[a-z\d._-]{1,64}$/i.test(name)) return 'name'
  if (own.sites.some((site) => site.name.toLowerCase() === name.toLowerCase())) return 'taken'
  if (!hasSiteLeft(world)) return 'limit'
  const site = { id: nextId(), name, madeAt: Date.now() }
  own.sites.push(site)
  own.directories = own.directories.filter((directory) => directory !== name)
  announce(world)
  return site
}

/** Whoever names a directory that is not there gets it made. */
export function makeDirectory(world: World, path: string) {
  const own = hosting(world)
  const [first, ...inside] = path.split('/').filter(Boolean)
  if (!first) return
  if (!own.directories.includes(first) && !own.sites.some(({ name }) => name === first)) own.directories.push(first)
  if (inside.length) own.folders.push([first, ...inside].join('/'))
}

/** Removes the site. Its files stay where they are. */
export function removeSite(world: World, site: HostedSite, withFtp = false) {
  const own = hosting(world)
  for (const domain of domainsOf(world, site)) domain.siteId = undefined
  own.sites = own.sites.filter((other) => other !== site)
  makeDirectory(world, `${site.name}/public_html`)
  if (withFtp) own.ftp = own.ftp.filter(({ path }) => !path.startsWith(`/${site.name}/`))
  announce(world)
}

const announced = new Map<string, ReturnType<typeof setTimeout>>()
/** The older panel rebuilds what it keeps about a changed account, and then tells every open panel. */
export function announce(world: World) {
  clearTimeout(announced.get(world.login))
  const timer = setTimeout(() => sendEvent(world, 'customer.cp.cache.generate'), 500)
  announced.set(world.login, timer)
}
