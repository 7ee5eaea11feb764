/** The account's load balancers, their target groups, and the rules that both keep. */
import { randomUUID } from 'node:crypto'
import type { AvailableTarget, Balancer, Target, TargetGroup, TargetGroupDraft } from '@/service-definitions/lb.v1'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { daysAgo } from '../server/dates'
import { sendEvent } from '../server/live'
import { worldState, type World } from '../server/world'
import { pricesOf, startsWithCloud } from './account'
import { isHostOf, newNetwork, privateNetworks } from './addresses'
import { belongToProjects, findProject, projectIds } from './projects'
import { pinnedAt } from './ranks'
import { addressPrice } from './serverNetwork'
import { findServer, privateAddressesOf, servers } from './servers'

/**
 * Targets are required here, so the code that maps over them needs no check for a missing list.
 */
export interface StoredGroup extends TargetGroup {
  target: Target[]
}
/**
 * Groups live inside their balancer's record; balancerRecord takes them out again before the
 * balancer is handed on.
 */
export interface StoredBalancer extends Balancer {
  groups: StoredGroup[]
}
/**
 * The two facts that decide which servers a balancer can reach.
 */
type Place = Pick<Balancer, 'region' | 'access_type'>

export const balancerPrice = 450
/**
 * A public balancer also pays for its address, a private one pays 450 / 30 = 15 a day. A missing
 * access type counts as public, which newBalancer relies on when it passes its facts before the
 * defaults are applied.
 */
export const balancerPriceDay = ({ access_type }: Pick<Balancer, 'access_type'>) =>
  pricesOf(balancerPrice + (access_type === 'PRIVATE' ? 0 : addressPrice)).price_day
export const balancerLimits = { max_balancers: 10, reserved_listen_port: [22] }

/**
 * The facts come last and win over every default, so an address list among them replaces the
 * address argument, and a price among them replaces the computed one.
 */
export const newBalancer = (name: string, address: string, facts: Partial<StoredBalancer> = {}): StoredBalancer => {
  const isPrivate = facts.access_type === 'PRIVATE'
  return {
    id: randomUUID(),
    name,
    description: '',
    status: 'RUNNING',
    type: 'L4',
    access_type: 'PUBLIC',
    source: 'PANEL',
    region: 'ru1',
    ip_address: [{ address, type: isPrivate ? 'IPV4_PRIVATE' : 'IPV4_PUBLIC' }],
    project_id: projectIds.default,
    price_day: balancerPriceDay(facts),
    groups: [],
    ...facts,
  }
}

function firstBalancers(world: World) {
  // Finds servers by display name. A name without a server gives an empty list, so its group
  // merely has fewer targets.
  const server = (name: string, isPrivate = false): Target[] =>
    servers(world)
      .filter(({ display_name }) => display_name === name)
      .map((own) => ({ type: 'VPS', service_id: own.id, ip: isPrivate ? privateAddressesOf(own)[0] : own.ip_address }))
  const outside = (ip: string, name?: string): Target[] => [{ type: 'EXTERNAL_IP', ip, name }]
  // Targets arrive as a list of lists, one for each server or outside call, and are flattened
  // here. Each gets its id and its health at this moment.
  const group = (name: string, listen_port: number, targets: Target[][], enabled = true): StoredGroup => ({
    id: randomUUID(),
    name,
    status: 'READY',
    listen_port,
    target_port: 8080,
    algorithm: 'ROUND_ROBIN',
    proxy_protocol_v2: false,
    health_check: { enabled, type: 'TCP', interval_sec: 10, timeout_sec: 5 },
    target: targets.flat().map((target) => ({ ...target, id: randomUUID(), health: healthOf(world, target) })),
  })
  // The port also names the group: 443 gives tcp-443. Both nodes are outside addresses, so they
  // have no server record to look up.
  const ofCluster = (port: number): Partial<StoredBalancer> => ({
    source: 'KUBERNETES',
    kubernetes_cluster: { id: 'k8s-production', name: 'Production' },
    groups: [group(`tcp-${port}`, port, [outside('203.0.113.21', 'node-1'), outside('203.0.113.22', 'node-2')])],
  })
  // Each key becomes the balancer's name and, with a prefix, its id. The order matters too, since
  // the position sets the address and the age.
  const seeds: Record<string, Partial<StoredBalancer>> = {
    'shop-front': {
      description: 'Витрина магазина',
      project_id: projectIds.shop,
      ip_address: [
        { address: '198.51.100.50', type: 'IPV4_PUBLIC' },
        { address: '10.16.15.250', type: 'IPV4_PRIVATE' },
      ],
      groups: [
        group('http', 80, [server('Crimson Heron'), server('shop-api', true), server('stopped')]),
        group('https', 443, [server('Crimson Heron'), outside('203.0.113.7', 'Резерв')]),
      ],
      ...pinnedAt('s'),
    },
    backoffice: { access_type: 'PRIVATE', groups: [group('api', 80, [server('shop-api', true)])] },
    'ingress-web': ofCluster(443),
    'ingress-metrics': ofCluster(9090),
    creating: { status: 'CREATING', groups: [group('web', 80, [server('blog')])] },
    failed: { status: 'ERROR', groups: [group('web', 80, [server('blog')])] },
    'no-groups': {},
    'no-answer': { groups: [group('web', 80, [server('stopped')]), group('spare', 81, [])] },
    unchecked: { groups: [group('smtp', 25, [server('panel')], false)] },
    gallery: { project_id: projectIds.media, groups: [group('images', 80, [server('blog'), server('panel')])] },
    'astana-edge': { region: 'kz1', groups: [group('web', 80, [server('astana-1'), server('astana-2')])] },
  }
  return Object.entries(seeds).map(([name, facts], index) =>
    newBalancer(name, facts.access_type ? '10.16.15.251' : `198.51.100.${50 + index}`, {
      id: `lb-${name}`,
      created_at: daysAgo(3 + index * 7),
      ...facts,
    }),
  )
}

export const balancers = worldState((world) => (startsWithCloud(world) ? firstBalancers(world) : []))
belongToProjects(balancers)

export const findBalancer = (world: World, id: unknown) => balancers(world).find((balancer) => balancer.id === id)

/**
 * The change is the last part of the event's name, by default cloud.lb.balancer.updated. The event
 * carries just the id, not the record.
 */
export const tellOfBalancer = (world: World, { id }: Balancer, change = 'updated') =>
  sendEvent(world, `cloud.lb.balancer.${change}`, { id })

/** Outside addresses always answer, servers while they run. */
export const healthOf = (world: World, { type, service_id }: Target) =>
  type === 'EXTERNAL_IP' || findServer(world, service_id)?.status === 'RUNNING' ? 'AVAILABLE' : 'UNAVAILABLE'

/**
 * Targets whose health is UNKNOWN or DELETED count towards the total but not as healthy.
 */
const counted = (targets: Target[]) => ({
  resources_total: targets.length,
  resources_healthy: targets.filter(({ health }) => health === 'AVAILABLE').length,
})

/**
 * Builds fresh group and target records for reading, with names and counts that are looked up each
 * time, so a renamed server shows its new name without a change to the stored group.
 */
export function groupRecords(world: World, { groups, status }: StoredBalancer): StoredGroup[] {
  function recordOf(stored: Target): Target {
    // Until the balancer runs, nothing has checked its targets, so their stored health is hidden.
    const target: Target = status === 'RUNNING' ? stored : { ...stored, health: 'UNKNOWN' }
    if (target.type !== 'VPS') return target
    const server = findServer(world, target.service_id)
    // A server that is gone keeps its target, marked DELETED, and this takes precedence over
    // UNKNOWN.
    return server ? { ...target, name: server.display_name, slug: server.slug } : { ...target, health: 'DELETED' }
  }
  return groups.map((group) => {
    const target = group.target.map(recordOf)
    return { ...group, target, ...counted(target) }
  })
}

/**
 * The totals run over all groups, so a server that stands in two of them is counted twice.
 */
export function balancerRecord(world: World, stored: StoredBalancer): Balancer {
  const { groups: _, ...balancer } = stored
  const targets = groupRecords(world, stored).flatMap(({ target }) => target)
  return { ...balancer, ...counted(targets), project_name: findProject(world, balancer.project_id)?.name }
}

/** A region without a network of the account has a subnet that is full. */
export const subnetOf = (world: World, region: unknown) =>
  privateNetworks(world).find((network) => network.region === region) ?? { ...newNetwork(String(region), 16), mask: 31 }

/**
 * An address is free when it is a host of the subnet and neither a server nor a balancer holds it.
 * In a region without a network the mask of 31 makes this false for any address: isHostOf wants a
 * position above 1 and below 2 ** 1 - 1 = 1.
 */
export const isPrivateAddressFree = (world: World, region: unknown, ip: string) =>
  isHostOf(subnetOf(world, region), ip) &&
  !servers(world).flatMap(privateAddressesOf).includes(ip) &&
  !balancers(world).some(({ ip_address }) => ip_address?.some(({ address }) => address === ip))

export function suggestedAddress(world: World, region: unknown) {
  const { subnet = '' } = subnetOf(world, region)
  const candidates = Array.from({ length: 253 }, (_, index) => subnet.replace(/\d+$/, String(index + 2)))
  return candidates.find((ip) => isPrivateAddressFree(world, region, ip))
}

/** A private balancer reaches the servers of its subnet, a public one also all that have a public address. */
export function reachableServers(world: World, { region, access_type }: Place): AvailableTarget[] {
  // A private address inside the region's subnet is preferred. A public balancer falls back to the
  // server's public address; an empty result marks the server as out of reach, and the filter
  // below drops it.
  const addressOf = (server: VpsInfo) =>
    privateAddressesOf(server).find((ip) => isHostOf(subnetOf(world, region), ip)) ??
    (access_type === 'PRIVATE' ? '' : server.ip_address)
  // Lists each balancer once, even when several of its groups contain the server.
  const served = (id: string) =>
    balancers(world).filter(({ groups }) => groups.some(({ target }) => target.some((own) => own.service_id === id)))
  // Stopped servers stay in the list with running set to false, whereas archived ones are left
  // out.
  return servers(world)
    .filter((server) => addressOf(server) && !server.archived)
    .map((server) => ({
      service_id: server.id,
      name: server.display_name,
      ip: addressOf(server),
      region: server.region,
      running: server.status === 'RUNNING',
      balancer: served(server.id).map(({ name }) => ({ name })),
    }))
}

/**
 * Besides the allowed characters, a name needs at least one that is neither digit nor space: "web
 * 1" passes and "2024" does not. Groups are allowed 40 characters instead of 25.
 */
export const isLbName = (name = '', length = 25) =>
  /^[\p{L}\d _-]+$/u.test(name) && /[^\d ]/.test(name) && name.length <= length
export const isAddress = (ip = '') => /^\d+(\.\d+){3}$/.test(ip) && ip.split('.').every((part) => Number(part) < 256)
/**
 * The default of 0 is out of range, so a missing port is refused like a wrong one.
 */
const isPort = (port = 0) => Number.isInteger(port) && port >= 1 && port <= 65535

/**
 * Returns the code of the first broken rule, or undefined when the targets may be stored.
 */
export function refuseTargets(world: World, place: Place, targets: Target[]) {
  const reachable = reachableServers(world, place).map(({ service_id }) => service_id)
  const isReached = ({ type, service_id = '' }: Target) =>
    type === 'VPS' ? reachable.includes(service_id) : place.access_type !== 'PRIVATE'
  // Targets with an id are already stored and skip the address and reach checks, so a server that
  // has since become unreachable does not block a change to its group.
  const added = targets.filter(({ id }) => !id)
  if (added.some(({ type, ip }) => type === 'EXTERNAL_IP' && !isAddress(ip))) return 'INVALID_IP'
  if (!added.every(isReached)) return 'TARGET_NOT_AVAILABLE'
  // Duplicates are sought among all targets, old and new. A server is known by its id, so naming
  // it twice with different addresses is still a duplicate; an outside target is known by its
  // address.
  const keys = new Set(targets.map(({ service_id, ip }) => service_id ?? ip))
  return keys.size < targets.length ? 'TARGET_ALREADY_EXISTS' : undefined
}

/**
 * The others must not include the group itself, or an edited group would clash with its own name
 * and port.
 */
export function refuseGroup(world: World, place: Place, group: TargetGroupDraft, others: TargetGroupDraft[]) {
  // A missing check port becomes 1 and so passes, while a missing interval or timeout becomes 0
  // and fails once the check is enabled.
  const { enabled, type, port = 1, interval_sec = 0, timeout_sec = 0 } = group.health_check ?? {}
  if (!isLbName(group.name, 40)) return 'INVALID_NAME'
  if (others.some(({ name }) => name === group.name)) return 'NAME_ALREADY_EXISTS'
  if (!isPort(group.listen_port) || !isPort(group.target_port)) return 'INVALID_PORT'
  if (others.some(({ listen_port }) => listen_port === group.listen_port)) return 'PORT_ALREADY_USED'
  if (balancerLimits.reserved_listen_port.includes(group.listen_port!)) return 'PORT_RESERVED'
  // The timeout must be shorter than the interval: 5 and 10 seconds pass, 10 and 10 do not. A
  // disabled check is not examined.
  if (enabled && !(type === 'TCP' && isPort(port) && timeout_sec > 0 && timeout_sec < interval_sec))
    return 'INVALID_HEALTH_CHECK'
  return refuseTargets(world, place, group.target ?? [])
}

/** New ones get an id, and are not checked yet. */
export function storedTargets(world: World, place: Place, targets: Target[] = []): Target[] {
  const reachable = reachableServers(world, place)
  return targets.map((target) => {
    if (target.id) return target
    // For a reachable server the address comes from the server list, not from the request. An
    // outside target matches no server and keeps its own.
    const ip = reachable.find(({ service_id }) => service_id === target.service_id)?.ip ?? target.ip
    return { ...target, id: randomUUID(), ip, health: 'UNKNOWN' }
  })
}

/**
 * The draft is spread first, so it cannot set the id, the status or the proxy protocol.
 */
export const storedGroup = (world: World, place: Place, draft: TargetGroupDraft): StoredGroup => ({
  ...draft,
  id: randomUUID(),
  status: 'CREATING',
  proxy_protocol_v2: false,
  target: storedTargets(world, place, draft.target),
})
