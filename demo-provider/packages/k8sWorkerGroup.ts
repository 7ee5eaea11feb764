/** The worker groups of Kubernetes clusters. */
import { WorkerGroupServiceHttpClient, type OfGroup, type WorkerGroup } from '@/service-definitions/k8s.v1'
import { canAfford, isBlocked, removeFrom } from '../cloud/account'
import { announceGroup, provisioningTime, withCluster, type StoredCluster } from '../cloud/k8s/clusters'
import {
  configurationFault,
  configure,
  groupPriceDay,
  labelsFault,
  newGroup,
  newNode,
  settle,
  taintsFault,
  type StoredGroup,
} from '../cloud/k8s/groups'
import { forbiddenLabels, limits } from '../cloud/k8s/offer'
import { implement, refuse } from '../server/implement'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'

type Place = { world: World; cluster: StoredCluster; group: StoredGroup }

/**
 * withCluster finds the cluster first, then the group is looked up inside it, so a group id from
 * another cluster is refused. The handler gets the stored objects themselves, and what it assigns
 * to them stays.
 */
const withGroup = <Request extends OfGroup, const Reply>(handle: (place: Place, request: Request) => Reply) =>
  withCluster((cluster, request: Request, world) => {
    const group = cluster.worker_group.find(({ id }) => id === request.id)
    return group ? handle({ world, cluster, group }, request) : refuse('WORKER_GROUP_NOT_FOUND')
  })

/**
 * Meant for the head of a ?? chain: undefined lets the next check run, a code ends the chain.
 */
const busyFault = ({ status }: StoredCluster) => (status === 'PROVISIONING' ? 'CLUSTER_IS_RECONFIGURING' : undefined)
/**
 * Gives the configurations that a new one must be checked against. An update passes its own group,
 * so that its old configuration is not counted beside the new one; adding a group passes none and
 * gets them all.
 */
const othersOf = (cluster: StoredCluster, group?: StoredGroup) =>
  cluster.worker_group.filter((other) => other !== group).map((other) => other.group_configuration)

/**
 * The change is assigned before the announcement, so listeners hear of the new state. Without a
 * change the group is only announced, which suits callers that have already altered it.
 */
function changed({ world, cluster, group }: Place, change: Partial<WorkerGroup> = {}) {
  Object.assign(group, change)
  announceGroup(world, cluster, group)
  return { group }
}

/** The group's nodes arrive or go after a while. */
function settleLater(place: Place) {
  // The group is announced twice: at once in its transitional state, and again when the job has
  // settled it. Callers must therefore alter the group before they call this.
  startJob(place.world, provisioningTime, () => {
    settle(place.group)
    changed(place)
  })
  return changed(place)
}

export default implement(WorkerGroupServiceHttpClient, {
  getWorkerGroupList: withCluster((cluster) => ({ group: cluster.worker_group })),
  getWorkerGroupLabelsBlacklist: () => ({ key: forbiddenLabels }),
  addWorkerGroup: withCluster((cluster, { worker_group: order }, world) => {
    if (isBlocked(world)) return refuse('BLOCKED')
    if (cluster.worker_group.length >= limits.worker_groups_per_cluster_limit)
      return refuse('WORKER_GROUP_LIMIT_EXCEEDED')
    // The first fault found is the one reported, and later checks do not run. Funds come after
    // this, because a price makes sense only for a valid configuration.
    const fault =
      busyFault(cluster) ??
      configurationFault(world, order.configuration, othersOf(cluster)) ??
      labelsFault(order.label_config) ??
      taintsFault(order.taint_config)
    if (fault) return refuse(fault)
    if (!canAfford(world, groupPriceDay(order.configuration))) return refuse('INSUFFICIENT_FUNDS')
    const group = newGroup(order)
    // The group joins the cluster before it is announced and before its nodes are ready.
    cluster.worker_group.push(group)
    return settleLater({ world, cluster, group })
  }),
  deleteWorkerGroup: withGroup((place) => {
    // A cluster keeps at least one group, so the only one left cannot be deleted.
    if (place.cluster.worker_group.length === 1) return refuse('LAST_WORKER_GROUP')
    removeFrom(place.cluster.worker_group, place.group)
    changed(place)
    return { success: {} }
  }),
  updateWorkerGroupConfiguration: withGroup((place, { configuration }) => {
    const { world, cluster, group } = place
    if (isBlocked(world)) return refuse('BLOCKED')
    const fault = busyFault(cluster) ?? configurationFault(world, configuration, othersOf(cluster, group))
    if (fault) return refuse(fault)
    const priceDay = groupPriceDay(configuration)
    // Only a higher price needs funds, and then the whole new daily price is tested, not the
    // difference: going from 50 to 80 asks for 80. The comparison needs the old price, so it comes
    // before configure.
    if (priceDay > group.price_day! && !canAfford(world, priceDay)) return refuse('INSUFFICIENT_FUNDS')
    configure(group, configuration)
    settleLater(place)
    return {}
  }),
  updateWorkerGroupLabels: withGroup((place, { label_config }) => {
    const fault = busyFault(place.cluster) ?? labelsFault(label_config)
    return fault ? refuse(fault) : changed(place, { label_info: label_config })
  }),
  updateWorkerGroupTaints: withGroup((place, { taint_config }) => {
    const fault = busyFault(place.cluster) ?? taintsFault(taint_config)
    return fault ? refuse(fault) : changed(place, { taint_info: taint_config })
  }),
  updateWorkerGroupAutohealing: withGroup((place, { autohealing_config }) => {
    const fault = isBlocked(place.world) ? 'BLOCKED' : busyFault(place.cluster)
    if (fault) return refuse(fault)
    changed(place, { autohealing_info: autohealing_config })
    return {}
  }),
  deleteNode: withGroup((place, { node_id }) => {
    const index = place.group.node_info.findIndex(({ id }) => id === node_id)
    if (index < 0) return refuse('INTERNAL_ERROR')
    // The new node takes the slot of the deleted one, so the group keeps its number of nodes.
    place.group.node_info[index] = newNode()
    settleLater(place)
    return { node_success: {} }
  }),
  rebootNode: withGroup((place, { node_id }) => {
    const node = place.group.node_info.find(({ id }) => id === node_id)
    if (isBlocked(place.world)) return refuse('BLOCKED')
    // An unknown node id gives undefined here and gets the same refusal as a node that is not
    // running. A second reboot is refused too while the first leaves the node PENDING.
    if (node?.status !== 'RUNNING') return refuse('NODE_UNAVAILABLE')
    node.status = 'PENDING'
    return settleLater(place)
  }),
})
