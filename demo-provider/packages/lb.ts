/** Load balancers. */
import {
  BalancerServiceHttpClient,
  ConfiguratorServiceHttpClient,
  StatisticServiceHttpClient,
  TargetGroupServiceHttpClient,
  type Balancer,
  type CreateBalancerRequest,
  type Target,
} from '@/service-definitions/lb.v1'
import { canAfford, isValidDescription, now, pricesOf, removeFrom } from '../cloud/account'
import { newAddress, spareAddresses } from '../cloud/addresses'
import {
  balancerLimits,
  balancerPrice,
  balancerPriceDay,
  balancerRecord,
  balancers,
  findBalancer,
  groupRecords,
  healthOf,
  isAddress,
  isLbName,
  isPrivateAddressFree,
  newBalancer,
  reachableServers,
  refuseGroup,
  refuseTargets,
  storedGroup,
  storedTargets,
  subnetOf,
  suggestedAddress,
  tellOfBalancer,
  type StoredBalancer,
  type StoredGroup,
} from '../cloud/balancers'
import { listOf, ownFields, type Fields } from '../cloud/listLanguage'
import { findProject, projectIds } from '../cloud/projects'
import { move, pinFields, setPinned } from '../cloud/ranks'
import { addressPrice } from '../cloud/serverNetwork'
import { datesOf, timesOf, valuesOf } from '../cloud/statistics'
import { regions } from '../cloud/tariffs'
import { implement, refuse } from '../server/implement'
import { startJob } from '../server/jobs'
import { worldState, type World } from '../server/world'

/**
 * Tells listOf which values of a balancer a list request can work with. The ip field yields every
 * address of the balancer, or an empty list if it has none.
 */
const fields: Fields<Balancer> = {
  ...ownFields('id', 'name', 'description', 'region', 'project_id', 'created_at'),
  ...pinFields,
  ip: ({ ip_address = [] }) => ip_address.map(({ address }) => address),
}

const findRegion = (id: unknown) => regions.find((region) => region.id === id)
/**
 * Spare addresses belong to a region, and a balancer can only take one from its own.
 */
const freeAddresses = (world: World, region: unknown) =>
  spareAddresses(world).filter((spare) => spare.region === region && isAddress(spare.ip))

/** After a while what is being created is ready, and new targets have been checked. */
function settle(world: World, balancer: StoredBalancer, ms = 5_000) {
  // One job serves creation and later changes: creation asks for 15 seconds, changes to groups and
  // targets use the default 5.
  startJob(world, ms, () => {
    // Only what is still CREATING moves on. A group that was marked DELETING while the job was
    // waiting keeps that status. Health, however, is worked out anew for every target of the
    // balancer, old ones included.
    if (balancer.status === 'CREATING') balancer.status = 'RUNNING'
    for (const group of balancer.groups) {
      if (group.status === 'CREATING') group.status = 'READY'
      for (const target of group.target) target.health = healthOf(world, target)
    }
    tellOfBalancer(world, balancer)
  })
}

/** The sample that is being created gets ready once somebody has opened it. */
const startSample = worldState((world) => {
  // worldState keeps one value per world, so opening the sample again starts no second job; the
  // true is merely something to keep. The lookup can be asserted because getBalancer calls this
  // only after it has found that very balancer.
  settle(world, findBalancer(world, 'lb-creating')!, 15_000)
  return true
})

/**
 * For handlers that have already altered the balancer and have nothing to say but success.
 */
function changed(world: World, balancer: StoredBalancer) {
  tellOfBalancer(world, balancer)
  return {}
}

/**
 * A public order may leave the address out, and only a named one has to be among the spare
 * addresses of the region. For a private order the subnet must first have an address left to
 * suggest.
 */
function refuseAddress(world: World, { access_type, region, ip_address }: CreateBalancerRequest) {
  if (access_type === 'PUBLIC')
    return ip_address && !freeAddresses(world, region).some(({ ip }) => ip === ip_address)
      ? 'IP_NOT_AVAILABLE'
      : undefined
  if (!suggestedAddress(world, region)) return 'SUBNET_EXHAUSTED'
  return isPrivateAddressFree(world, region, ip_address ?? '') ? undefined : 'IP_NOT_AVAILABLE'
}

/**
 * Returns the first fault as a code, or undefined for a good order, and changes nothing. Cheap
 * checks of single fields come first, address and funds last.
 */
function refuseOrder(world: World, order: CreateBalancerRequest) {
  // Balancers that Kubernetes manages do not use up the customer's limit.
  const own = balancers(world).filter(({ source }) => source !== 'KUBERNETES')
  if (own.length >= balancerLimits.max_balancers) return 'LIMIT_REACHED'
  if (order.type !== 'L4') return 'TYPE_NOT_SUPPORTED'
  if (!isLbName(order.name)) return 'INVALID_NAME'
  if (!isValidDescription(order.description)) return 'INVALID_DESCRIPTION'
  if (!findRegion(order.region)?.available) return 'REGION_NOT_FOUND'
  if (order.project_id && !findProject(world, order.project_id)) return 'PROJECT_NOT_FOUND'
  // Each group is checked against those before it in the same order, as none is stored yet. With
  // the names a, b, a the third is compared with the first two. The name fault gets a code of its
  // own here, so that it can't be mistaken for one about the balancer's name.
  for (const [index, group] of order.target_group.entries()) {
    const code = refuseGroup(world, order, group, order.target_group.slice(0, index))
    if (code) return code === 'NAME_ALREADY_EXISTS' ? 'GROUP_NAME_ALREADY_EXISTS' : code
  }
  return refuseAddress(world, order) ?? (canAfford(world, balancerPriceDay(order)) ? undefined : 'INSUFFICIENT_FUNDS')
}

/** A handler for one balancer. */
const ofBalancer =
  <Request extends { balancer_id: string }, Reply>(
    handle: (balancer: StoredBalancer, request: Request, world: World) => Reply,
  ) =>
  (request: Request, world: World) => {
    // Balancers managed by Kubernetes pass through here as well, so a handler that must not touch
    // them has to check the source itself.
    const balancer = findBalancer(world, request.balancer_id)
    return balancer ? handle(balancer, request, world) : refuse('BALANCER_NOT_FOUND')
  }

/** A handler that changes one group. */
const ofGroup =
  <Request extends { balancer_id: string; group_id: string }, Reply>(
    handle: (group: StoredGroup, balancer: StoredBalancer, request: Request, world: World) => Reply,
  ) =>
  (request: Request, world: World) => {
    const balancer = findBalancer(world, request.balancer_id)
    // An unknown balancer and an unknown group end in the same refusal. Unlike ofBalancer, this
    // wrapper also turns away balancers managed by Kubernetes before the handler runs.
    const group = balancer?.groups.find(({ id }) => id === request.group_id)
    if (!balancer || !group) return refuse('GROUP_NOT_FOUND')
    if (balancer.source === 'KUBERNETES') return refuse('BALANCER_MANAGED_BY_KUBERNETES')
    return handle(group, balancer, request, world)
  }

export default [
  ...implement(BalancerServiceHttpClient, {
    createBalancer(order, world) {
      // All checks come before the first change, so a refused order leaves no trace: no address is
      // taken and nothing is stored.
      const code = refuseOrder(world, order)
      if (code) return refuse(code)
      // A new address is made only if the order names none.
      const { name, description = '', access_type, region, ip_address = newAddress(world) } = order
      const balancer = newBalancer(name, ip_address, {
        description,
        access_type,
        region,
        status: 'CREATING',
        created_at: now(),
        project_id: order.project_id || projectIds.default,
        groups: order.target_group.map((group) => storedGroup(world, order, group)),
      })
      // A new balancer is pinned unless the order says otherwise.
      setPinned(balancer, order.ui_pinned ?? true, order.ui_pinned_after_rank)
      // An address chosen from the spare ones leaves that list, so that it isn't offered to the
      // next balancer.
      removeFrom(
        spareAddresses(world),
        spareAddresses(world).find(({ ip }) => ip === ip_address),
      )
      balancers(world).push(balancer)
      // The balancer is announced and returned while still CREATING; the job started next makes it
      // RUNNING after 15 seconds and announces it again.
      tellOfBalancer(world, balancer, 'created')
      settle(world, balancer, 15_000)
      return { balancer: balancerRecord(world, balancer) }
    },
    getBalancer: ofBalancer((balancer, _, world) => {
      // Only this one sample needs a start from here. Balancers made by createBalancer have had
      // their job since they were created.
      if (balancer.id === 'lb-creating') startSample(world)
      return { data: { balancer: balancerRecord(world, balancer), target_group: groupRecords(world, balancer) } }
    }),
    getBalancerList(request, world, call) {
      // Filtering works on the stored balancers, and only those picked for the reply are turned
      // into records. The total comes from listOf too, not from the length of the page.
      const { items, total } = listOf(balancers(world), request, fields, call)
      return { data: { balancer: items.map((balancer) => balancerRecord(world, balancer)), total } }
    },
    updateBalancer: ofBalancer((balancer, { name, description }, world) => {
      // Both fields are checked before either is assigned, so a refused update leaves the balancer
      // as it was.
      if (!isLbName(name)) return refuse('INVALID_NAME')
      if (!isValidDescription(description)) return refuse('INVALID_DESCRIPTION')
      return changed(world, Object.assign(balancer, { name, description }))
    }),
    deleteBalancer: ofBalancer((balancer, { ip_action }, world) => {
      if (balancer.source === 'KUBERNETES') return refuse('BALANCER_MANAGED_BY_KUBERNETES')
      // With KEEP, public addresses go to the spare ones under the balancer's region, where
      // freeAddresses can offer them again. Private addresses are not kept, whatever the request
      // says.
      for (const { address, type } of balancer.ip_address ?? [])
        if (ip_action === 'KEEP' && type === 'IPV4_PUBLIC')
          spareAddresses(world).push({ ip: address, vps_id: '', region: balancer.region })
      removeFrom(balancers(world), balancer)
      tellOfBalancer(world, balancer, 'removed')
      return {}
    }),
    bindProject: ofBalancer((balancer, { project_id }, world) => {
      if (!findProject(world, project_id)) return refuse('PROJECT_NOT_FOUND')
      changed(world, Object.assign(balancer, { project_id }))
      return { success: balancerRecord(world, balancer) }
    }),
    changePinned: ofBalancer((balancer, { pinned, after_rank }, world) => {
      setPinned(balancer, pinned, after_rank)
      return changed(world, balancer)
    }),
    updateBalancerDisplayRank: ofBalancer((balancer, update) =>
      balancer.ui_pinned ? { data: move(balancer, update) } : refuse('BALANCER_NOT_PINNED'),
    ),
    updateKubernetesNoticeClosed: ofBalancer((balancer, { closed }, world) =>
      balancer.source === 'KUBERNETES'
        ? changed(world, Object.assign(balancer, { kubernetes_notice_closed: closed }))
        : refuse('BALANCER_NOT_MANAGED_BY_KUBERNETES'),
    ),
  }),

  ...implement(ConfiguratorServiceHttpClient, {
    // toSorted returns a copy, so the shared list of regions keeps its order. The lowest priority
    // number comes first.
    getRegions: () => ({ data: { region: regions.toSorted((a, b) => a.priority! - b.priority!) } }),
    getFreeIpList: ({ region }, world) =>
      findRegion(region)
        ? { data: { ip_address: freeAddresses(world, region).map(({ ip }) => ({ address: ip })) } }
        : refuse('REGION_NOT_FOUND'),
    getPrivateNetwork({ region }, world) {
      if (!findRegion(region)) return refuse('REGION_NOT_FOUND')
      const { subnet, mask } = subnetOf(world, region)
      return { data: { subnet, mask, suggested_ip: suggestedAddress(world, region) } }
    },
    // The form of the address is checked first: a malformed one is refused, while a well-formed
    // one that is taken is a normal answer with available set to false.
    checkPrivateIp: ({ region, ip }, world) =>
      isAddress(ip) ? { data: { available: isPrivateAddressFree(world, region, ip) } } : refuse('INVALID_IP'),
    // Serves both an existing balancer and one that is still being ordered. Ids that are given
    // must exist; without a balancer the region must be known.
    getAvailableTargets({ balancer_id, group_id, region, access_type }, world) {
      const balancer = findBalancer(world, balancer_id)
      const group = balancer?.groups.find(({ id }) => id === group_id)
      if (balancer_id && !balancer) return refuse('BALANCER_NOT_FOUND')
      if (group_id && !group) return refuse('GROUP_NOT_FOUND')
      if (!balancer && !findRegion(region)) return refuse('REGION_NOT_FOUND')
      // An existing balancer decides by its own region and access type, and those in the request
      // are ignored. For a new one, anything other than PRIVATE counts as PUBLIC.
      const place = balancer ?? { region, access_type: access_type === 'PRIVATE' ? access_type : 'PUBLIC' }
      return { data: { target: reachableServers(world, place) } }
    },
    getPrice({ type, access_type, region }) {
      if (!findRegion(region)) return refuse('REGION_NOT_FOUND')
      // A public balancer pays for its address as a second item, and the total is the sum of the
      // monthly prices: 400 and 150 would give 550.
      const item = [
        { title: `Балансировщик ${type}`, ...pricesOf(balancerPrice) },
        ...(access_type === 'PUBLIC' ? [{ title: 'Публичный IPv4', ...pricesOf(addressPrice) }] : []),
      ]
      return { data: { item, total_month: item.reduce((sum, { price_month }) => sum + price_month, 0) } }
    },
    getLimits: () => ({ data: balancerLimits }),
  }),

  ...implement(StatisticServiceHttpClient, {
    getStatistic: ofBalancer(({ id, status, groups }, { period }) => {
      if (status !== 'RUNNING') return refuse('BALANCER_NOT_READY')
      const times = timesOf(period)
      // Each value is multiplied by the number of groups, so 120 requests become 240 with two
      // groups, and a balancer without groups shows zeros. Dates and values come from the same
      // times, which is why the index can join them.
      function series(name: string, low: number, high: number) {
        const values = valuesOf(times, id + name, low, high)
        return datesOf(times).map((timestamp, index) => ({
          timestamp,
          value: Math.round(values[index] * groups.length),
        }))
      }
      const traffic = { traffic_rx: series('rx', 2e5, 3e6), traffic_tx: series('tx', 1e6, 2e7) }
      return { data: { ...traffic, requests: series('requests', 40, 900), connections: series('connections', 2, 60) } }
    }),
  }),

  ...implement(TargetGroupServiceHttpClient, {
    createTargetGroup: ofBalancer((balancer, { target_group }, world) => {
      if (balancer.source === 'KUBERNETES') return refuse('BALANCER_MANAGED_BY_KUBERNETES')
      if (balancer.status !== 'RUNNING') return refuse('BALANCER_NOT_READY')
      // The balancer itself stands in for the order here, and its present groups are the ones the
      // new group may not clash with.
      const code = refuseGroup(world, balancer, target_group, balancer.groups)
      if (code) return refuse(code)
      balancer.groups.push(storedGroup(world, balancer, target_group))
      // The new group becomes READY when this job runs; until then addTargets refuses it.
      settle(world, balancer)
      return changed(world, balancer)
    }),
    updateTargetGroup: ofGroup((group, balancer, { target_group }, world) => {
      if (balancer.status !== 'RUNNING') return refuse('BALANCER_NOT_READY')
      // The group is left out of the comparison, otherwise it would clash with itself when it
      // keeps its name.
      const code = refuseGroup(
        world,
        balancer,
        target_group,
        balancer.groups.filter((other) => other !== group),
      )
      if (code) return refuse(code)
      // Only these fields are taken over, so the id and the status of the group stay. The targets
      // are replaced as a whole, and settle checks their health afterwards.
      const { name, listen_port, target_port, algorithm, health_check } = target_group
      const target = storedTargets(world, balancer, target_group.target)
      Object.assign(group, { name, listen_port, target_port, algorithm, health_check, target })
      settle(world, balancer)
      return changed(world, balancer)
    }),
    deleteTargetGroup: ofGroup((group, balancer, _, world) => {
      // The group stays visible as DELETING for 3 seconds. The job then removes it and announces
      // the balancer a second time.
      group.status = 'DELETING'
      startJob(world, 3_000, () => {
        removeFrom(balancer.groups, group)
        tellOfBalancer(world, balancer)
      })
      return changed(world, balancer)
    }),
    addTargets: ofGroup((group, balancer, { target }, world) => {
      // A group that is still being created or already being deleted takes no targets.
      if (group.status !== 'READY') return refuse('TARGETS_CHANGED')
      // The request has one value field for both kinds: for a VPS it is the id of the service,
      // otherwise an address.
      const added = target.map(({ type, value, name }): Target =>
        type === 'VPS' ? { type, service_id: value } : { type, ip: value, name },
      )
      // The check sees the list as it would be after the change, present targets included, but
      // only the added ones are stored below.
      const code = refuseTargets(world, balancer, [...group.target, ...added])
      if (code) return refuse(code)
      group.target.push(...storedTargets(world, balancer, added))
      settle(world, balancer)
      return changed(world, balancer)
    }),
    removeTarget: ofGroup((group, balancer, { target_id }, world) => {
      const target = group.target.find(({ id }) => id === target_id)
      if (!target) return refuse('TARGET_NOT_FOUND')
      removeFrom(group.target, target)
      return changed(world, balancer)
    }),
    updateTarget: ofGroup((group, balancer, { target_id, ip, name }, world) => {
      const target = group.target.find(({ id }) => id === target_id)
      if (!target) return refuse('TARGET_NOT_FOUND')
      // A VPS target is tied to a service id, so there is no address of its own to edit.
      if (target.type !== 'EXTERNAL_IP') return refuse('TARGET_NOT_EXTERNAL')
      if (ip && !isAddress(ip)) return refuse('INVALID_IP')
      // Fields that the request leaves out keep their present value.
      Object.assign(target, { ip: ip ?? target.ip, name: name ?? target.name })
      return changed(world, balancer)
    }),
  }),
]
