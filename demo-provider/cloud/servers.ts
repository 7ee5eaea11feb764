/** A world's virtual servers. They start in every state that the panel has to show. */
import { createHash, randomUUID } from 'node:crypto'
import type { SshKey, VpsInfo } from '@/service-definitions/vps.v1'
import { daysAgo } from '../server/dates'
import type { Call } from '../server/implement'
import { worldState, type World } from '../server/world'
import { slugOf, startsWithCloud } from './account'
import { newAddress, privateNetworks, setAddresses } from './addresses'
import { domainOf, installed } from './installation'
import { ownFields, type Fields } from './listLanguage'
import { belongToProjects, projectIds } from './projects'
import { pinFields, pinnedAt } from './ranks'
import { softwareNamed, userImage } from './software'
import { archivedConfiguration, configurations, customConfiguration, paramsOf } from './tariffs'

/**
 * Ends the technical domain of each new server as well as the names that reserveSubdomain hands
 * out.
 */
export const technicalDomain = 'zorun-apps.example'

/** This server reports no statistics. Its host name tells it, since that stays when the server is renamed. */
export const hasSilentAgent = (server: VpsInfo) => server.hostname === 'silent-agent'
/**
 * Also told by the host name, which fits the server seeded as "exporting".
 */
export const isExportingImage = (server: VpsInfo) => server.hostname === 'exporting'

/**
 * Hashes the text exactly as given, so even a trailing space changes the result. The seeded keys
 * have no key text and hash their names instead.
 */
export const fingerprintOf = (key: string) => `SHA256:${createHash('sha256').update(key).digest('base64url')}`
/**
 * The ids 1 and 2 are what an order's ssh_keys refer to.
 */
export const sshKeys = worldState((world): SshKey[] =>
  startsWithCloud(world)
    ? ['Ноутбук', 'deploy'].map((name, index) => ({ id: index + 1, name, fingerprint: fingerprintOf(name) }))
    : [],
)

/**
 * Builds a running server with defaults, over which the facts are laid last: any field in them
 * wins, even one set to undefined. The server isn't added to the world's list; that is left to the
 * caller.
 */
export function newServer(display_name: string, addresses: string[], facts: Partial<VpsInfo>): VpsInfo {
  const configuration = facts.configuration ?? configurations.find(({ id }) => id === 'ru1_normal_cpu_2_2_30')!
  // From megabytes to bytes: 30720 becomes 32212254720. A quarter is shown as used, 8053063680,
  // and the rest as left, both as strings.
  const disk = (configuration.disk_size ?? 0) * 2 ** 20
  const server: VpsInfo = {
    id: randomUUID(),
    slug: slugOf(display_name),
    display_name,
    hostname: slugOf(display_name),
    description: '',
    status: 'RUNNING',
    configuration,
    region: configuration.region,
    ssh_keys: [],
    has_password: true,
    manage_enabled: true,
    private_network: [],
    disk_used: String(disk / 4),
    disk_left: String(disk - disk / 4),
    zorun_ssh_access_allowed: true,
    technical_domain: `${slugOf(display_name)}.${technicalDomain}`,
    software_domain: domainOf(facts.software),
    software: installed(softwareNamed('ubuntu')),
    project_id: projectIds.default,
    feature_flags: { network_disk_immediate_attach_allowed: true },
    ...facts,
  }
  // Comes after the facts, so the addresses are set through setAddresses, as in giveAddress and
  // takeAddress.
  setAddresses(server, addresses)
  return server
}

function firstServers(world: World) {
  const tariff = (id: string) => configurations.find((configuration) => configuration.id === id)
  // Pairs addresses with the world's networks by position: the first goes with network 0, the
  // second with network 1. The order of the arguments therefore matters.
  const inNetwork = (...addresses: string[]) =>
    addresses.map((ip, index) => ({ network: privateNetworks(world)[index], ip: [ip] }))
  // Each call makes another address, so these are functions and not values to be shared between
  // servers.
  const ipv4 = () => newAddress(world)
  const ipv6 = () => newAddress(world, 'IP_V6')
  // The password is made anew for each world: "Wp1" and the first 13 characters of a UUID, 16 in
  // all.
  const blog = installed(softwareNamed('wordpress'), {
    zorun_fqdn: `blog.${technicalDomain}`,
    zorun_email: 'vera@mail.example',
    zorun_password: `Wp1${randomUUID().slice(0, 13)}`,
  })
  // The seeds that need another status spread this into a copy. Setting the status on the shared
  // object would change it for shop-api too.
  const docker = installed(softwareNamed('docker'))
  // Leaving out the addresses gives a server one new IPv4 address, while an empty list gives it
  // none. The names matter beyond display: the host name is made from them, and hasSilentAgent,
  // isExportingImage and the seeded snapshots look servers up by it. Renaming a seed can silently
  // take away its snapshot.
  const seeds: [name: string, facts?: Partial<VpsInfo>, addresses?: string[]][] = [
    [
      'Crimson Heron',
      { description: 'Основной сервер', ssh_keys: [sshKeys(world)[0]], ...pinnedAt('a') },
      [ipv4(), ipv4(), ipv6()],
    ],
    [
      'shop-api',
      { software: docker, project_id: projectIds.shop, private_network: inNetwork('10.16.0.2'), ...pinnedAt() },
    ],
    ['blog', { software: blog }],
    ['panel', { software: installed(softwareNamed('hostdesk'), {}, 11) }, ['198.51.100.11', '2001:db8:a11::/64']],
    ['stopped', { status: 'STOPPED' }],
    ['archived', { status: 'STOPPED', archived: true }],
    ['unarchiving', { status: 'STOPPED', archived: true, unarchiving: true }],
    ['rescue', { rescue_mode: true }],
    ['creating', { status: 'CREATING', software: { ...docker, status: 'PENDING' } }],
    ['starting', { status: 'STARTING' }],
    ['stopping', { status: 'STOPPING' }],
    ['restarting', { status: 'RESTARTING' }],
    ['reinstalling', { status: 'REINSTALLING' }],
    ['reconfiguring', { status: 'RECONFIGURING' }],
    ['installing', { software: { ...docker, status: 'INSTALLING' } }],
    ['install-failed', { software: { ...docker, status: 'ERROR' } }],
    ['restoring', { restoring: true }],
    ['migrating', { migrating: true }],
    ['unblocking', { status: 'STOPPED', unblocking: true }],
    ['host-down', { host_unavailable: true }],
    ['unmanaged', { manage_enabled: false }],
    ['ipv6-only', {}, [ipv6()]],
    ['private-only', { private_network: inNetwork('10.16.0.3') }, []],
    ['no-address', {}, []],
    ['own-image', { software: installed(userImage), feature_flags: {} }],
    ['old-tariff', { configuration: archivedConfiguration }],
    ['custom-size', { configuration: customConfiguration(paramsOf([3, 5, 55])) }],
    [
      'high-freq',
      { configuration: tariff('ru1_high_cpu_4_6_80'), private_network: inNetwork('10.16.1.4', '10.17.0.4') },
    ],
    ['silent-agent', { zorun_ssh_access_allowed: false }, ['198.51.100.12', '2001:db8:a12::/64']],
    ['no-file-manager', { zorun_ssh_access_allowed: false }],
    ['exporting'],
    ['no-metrics', { private_network: inNetwork('10.16.1.5') }, [ipv6()]],
    ['astana-1', { configuration: tariff('kz1_normal_cpu_2_4_40') }],
    ['astana-2', { configuration: tariff('kz1_normal_cpu_1_1_10'), software: installed(softwareNamed('debian')) }],
    ['riga', { configuration: tariff('lv1_normal_cpu_2_2_30') }],
  ]
  // Creation dates lie nine days apart, going back from 14 days: 14, 23, 32 and so on. The facts
  // come last and could set another date.
  return seeds.map(([name, facts, addresses = [ipv4()]], index) =>
    newServer(name, addresses, { date_create: daysAgo(14 + index * 9), ...facts }),
  )
}

export const servers = worldState((world) => (startsWithCloud(world) ? firstServers(world) : []))
belongToProjects(servers)

export const findServer = (world: World, id: unknown) => servers(world).find((server) => server.id === id)
export const serverOr404 = (world: World, id: unknown, call: Call) => findServer(world, id) ?? call.fail(404)

/**
 * An empty list for a server without private networks, so callers can spread or search it
 * directly.
 */
export const privateAddressesOf = (server: VpsInfo) => server.private_network?.flatMap(({ ip }) => ip) ?? []

/**
 * What lists of servers can be filtered and sorted by. The region is stored as a plain string but
 * offered under the name region.id.
 */
export const serverFields: Fields<VpsInfo> = {
  ...ownFields('id', 'slug', 'display_name', 'description', 'status', 'archived', 'restoring'),
  ...ownFields('date_create', 'configuration.cpu_count', 'configuration.memory', 'configuration.disk_size'),
  ...pinFields,
  'region.id': (server) => server.region,
  // Public and private addresses together, so a search by ip finds a server by either.
  ip: (server) => [...(server.additional_ip_address ?? []), ...privateAddressesOf(server)],
}
