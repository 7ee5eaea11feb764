/** Kubernetes clusters and their control planes. */
import { randomUUID } from 'node:crypto'
import {
  ClusterServiceHttpClient,
  type ClusterInfo,
  type CreateClusterCode,
  type MaintenanceWindowData,
  type NewCluster,
} from '@/service-definitions/k8s.v1'
import { ClusterServiceHttpClient as ProtectedClusterServiceHttpClient } from '@/service-definitions/k8sProtected.v1'
import { canAfford, isBlocked, now, removeFrom, slugOf } from '../cloud/account'
import { balancers, tellOfBalancer } from '../cloud/balancers'
import {
  announceCluster,
  clusters,
  controlPlaneFacts,
  defaultNetwork,
  findCluster,
  kubeconfigPath,
  provision,
  withCluster,
  type StoredCluster,
} from '../cloud/k8s/clusters'
import { configurationFault, groupPriceDay, labelsFault, newGroup, taintsFault } from '../cloud/k8s/groups'
import { isOpenRegion, limits, versionsOf } from '../cloud/k8s/offer'
import { listOf, ownFields } from '../cloud/listLanguage'
import { findProject } from '../cloud/projects'
import { move, pinFields, setPinned } from '../cloud/ranks'
import { implement, implementPath, refuse } from '../server/implement'
import type { World } from '../server/world'

const fields = {
  ...ownFields('id', 'display_name', 'description', 'project_id', 'region.id', 'created_at'),
  ...pinFields,
}

/**
 * A missing name or description counts as empty and passes, so a request may carry just one of
 * them. Exactly 25 and 40 characters are still allowed.
 */
function namesFault({ display_name = '', description = '' }: Partial<ClusterInfo> | NewCluster) {
  if (display_name.length > 25) return 'DISPLAY_NAME_TOO_LONG'
  if (description.length > 40) return 'DESCRIPTION_TOO_LONG'
}

/**
 * Returns the first fault, or undefined if the order can be carried out. It changes nothing, and
 * `createCluster` relies on it for all that it later takes for granted, such as a known
 * configuration.
 */
function orderFault(world: World, order: NewCluster): CreateClusterCode | undefined {
  const { worker_group: groups = [], network_info: network } = order
  // Empty for an unknown configuration; the check for `plane` further down has to stay ahead of
  // the use of its price.
  const plane = controlPlaneFacts(order.configuration_name, order)
  const configurations = groups.map(({ configuration }) => configuration)
  if (isBlocked(world)) return 'BLOCKED'
  // Reaching the limit is enough to refuse, since the new cluster is not in the list yet.
  if (clusters(world).length >= limits.cluster_limit) return 'CLUSTER_LIMIT_EXCEEDED'
  if (!order.name || !order.display_name) return 'REQUIRED_VALIDATION_FAILED'
  if (!findProject(world, order.project_id)) return 'PROJECT_NOT_FOUND'
  if (!isOpenRegion(order.region)) return 'INVALID_REGION'
  if (!plane) return 'INVALID_CONFIGURATION'
  if (!versionsOf(order.strategy).includes(order.version)) return 'INCORRECT_KUBERNETES_VERSION'
  if (!groups.length) return 'WORKER_GROUP_REQUIRED'
  if (groups.length > limits.worker_groups_per_cluster_limit) return 'WORKER_GROUP_LIMIT_EXCEEDED'
  // Each group is checked together with those before it in the same order: the third one is passed
  // the first two. So the check can count what the order itself already asks for.
  if (configurations.some((wanted, index) => configurationFault(world, wanted, configurations.slice(0, index))))
    return 'INVALID_WORKER_GROUP_CONFIGURATION'
  if (network?.cidr && !/^[\d.]+\/(1[6-9]|2[0-2])$/.test(network.cidr)) return 'INVALID_NETWORK_CONFIGURATION'
  // Takes the fault of the first group that has one, with labels looked at before taints.
  const entryFault = groups
    .map((group) => labelsFault(group.label_config) ?? taintsFault(group.taint_config))
    .find(Boolean)
  // The price of a day starts with the control plane and adds each group: a plane for 5 with
  // groups for 10 and 20 costs 35.
  const priceDay = configurations.reduce((sum, wanted) => sum + groupPriceDay(wanted), plane.price_day)
  // Money comes last, so a customer hears of faults in the order before being asked to top up.
  return namesFault(order) ?? entryFault ?? (canAfford(world, priceDay) ? undefined : 'INSUFFICIENT_FUNDS')
}

/**
 * Writes the change into the stored cluster, announces it and returns the answer that most updates
 * share. Without a `change` it only announces what the caller has already altered.
 */
function changed(world: World, cluster: StoredCluster, change: Partial<ClusterInfo> = {}) {
  Object.assign(cluster, change)
  announceCluster(world, cluster)
  return { cluster }
}

/**
 * An empty `any_time` object is enough, as in the default window. Otherwise the start must be
 * written with two digits for the hour, from 00:00 to 23:59, so `9:30` is refused. A missing
 * window is not valid.
 */
const isWindow = ({ any_time, custom_time }: MaintenanceWindowData = {}) =>
  !!any_time || /^([01]\d|2[0-3]):[0-5]\d$/.test(custom_time?.maintenance_time?.update_from ?? '')
const findWindow = (cluster: StoredCluster, id: string) =>
  cluster.maintenance.window?.find(({ window_id }) => window_id === id)

/**
 * The spaces at the start of the lines are part of the YAML and must stay. The token is drawn anew
 * at each call and stored nowhere, so two downloads differ.
 */
const kubeconfigOf = ({ slug }: ClusterInfo) => `apiVersion: v1
kind: Config
clusters:
  - name: ${slug}
    cluster:
      server: https://${slug}.k8s.example:6443
users:
  - name: admin
    user:
      token: ${randomUUID()}
contexts:
  - name: ${slug}
    context: { cluster: ${slug}, user: admin }
current-context: ${slug}
`

export default [
  ...implement(ClusterServiceHttpClient, {
    createCluster(order, world) {
      // All checks come before the first change, so a refused order leaves no trace.
      const fault = orderFault(world, order)
      if (fault) return refuse(fault)
      const { display_name, description, version, project_id, strategy, window_data } = order
      // Drawn beforehand because the path of the kubeconfig needs it as well.
      const id = randomUUID()
      const cluster: StoredCluster = {
        id,
        slug: slugOf(order.name, clusters(world)),
        display_name,
        description,
        version,
        project_id,
        region: { id: order.region },
        ...controlPlaneFacts(order.configuration_name, order),
        maintenance: { strategy, window: window_data ? [{ window_id: randomUUID(), window_data }] : [] },
        network_info: { ...defaultNetwork, ...order.network_info },
        oidc: order.oidc,
        worker_group: order.worker_group.map(newGroup),
        created_at: now(),
        kubeconfig: kubeconfigPath(id),
      }
      setPinned(cluster, order.ui_pinned, order.ui_pinned_after_rank)
      // The cluster joins the list before it is announced, so a client that reloads on the event
      // finds it.
      clusters(world).push(cluster)
      provision(world, cluster)
      announceCluster(world, cluster, 'created')
      return { cluster }
    },
    getCluster: withCluster((cluster) => ({ cluster })),
    getClusterList(request, world, call) {
      // The total is returned beside the items, for a client that asks for one page of the list.
      const { items, total } = listOf(clusters(world), request, fields, call)
      return { cluster_data: { cluster_info: items, total_count: total } }
    },
    deleteCluster: withCluster((cluster, _, world) => {
      removeFrom(clusters(world), cluster)
      // The balancers of a cluster go with it. `filter` makes a list of its own, so removing
      // entries inside the loop skips none.
      for (const balancer of balancers(world).filter(({ kubernetes_cluster: owner }) => owner?.id === cluster.id)) {
        removeFrom(balancers(world), balancer)
        tellOfBalancer(world, balancer, 'removed')
      }
      announceCluster(world, cluster, 'removed')
      return { cluster_success: {} }
    }),
    updateCluster: withCluster((cluster, { version, oidc, display_name, description }, world) => {
      const fault = isBlocked(world) ? 'BLOCKED' : namesFault({ display_name, description })
      if (fault) return refuse(fault)
      // One request makes one kind of change: `oidc` wins over everything else, names are changed
      // only without a version, and with a version they are checked but not stored.
      if (oidc) return changed(world, cluster, { oidc })
      if (!version) return changed(world, cluster, { display_name, description })
      if (cluster.status === 'PROVISIONING') return refuse('ALREADY_RECONFIGURING')
      if (!versionsOf('NEW_0').includes(version)) return refuse('INCORRECT_KUBERNETES_VERSION')
      // Versions only go up, and the same one is refused. The numeric comparison sees 1.10 as
      // newer than 1.9.
      if (version.localeCompare(cluster.version!, 'en', { numeric: true }) <= 0)
        return refuse('VERSION_UPDATE_NOT_AVAILABLE')
      provision(world, cluster)
      // Announces the new version after `provision` has been called. The answer itself is empty,
      // so clients learn the result from the event.
      changed(world, cluster, { version })
      return {}
    }),
    bindProject: withCluster((cluster, { project_id }, world) =>
      findProject(world, project_id) ? changed(world, cluster, { project_id }) : refuse('PROJECT_NOT_FOUND'),
    ),
    changePinned: withCluster((cluster, { ui_pinned, after_rank }, world) => {
      setPinned(cluster, ui_pinned, after_rank)
      return changed(world, cluster)
    }),
    updateConfiguration: withCluster((cluster, request, world) => {
      // Worked out first but judged only after the check for a blocked account, which therefore
      // decides the answer when both apply.
      const facts = controlPlaneFacts(request.name, request)
      if (isBlocked(world)) return refuse('CLUSTER_BLOCKED')
      if (!facts) return refuse('CONFIGURATION_NOT_FOUND')
      // The cluster's present facts are built by the same function, so their keys come in the same
      // order and the texts can be compared.
      if (JSON.stringify(facts) === JSON.stringify(controlPlaneFacts(cluster.configuration_info!.name!, cluster)))
        return refuse('CONFIGURATION_ALREADY_APPLIED')
      if (cluster.status === 'PROVISIONING') return refuse('UPDATE_CLUSTER_FORBIDDEN')
      provision(world, cluster)
      changed(world, cluster, facts)
      return {}
    }),
    getMaintenanceWindowList: withCluster(({ maintenance }) => ({ window: maintenance.window })),
    getDefaultMaintenanceWindow: () => ({ window_data: { any_time: {} }, strategy: 'STABLE_2' }),
    createMaintenanceWindow: withCluster((cluster, request, world) => {
      if (!isWindow(request.window)) return refuse('INVALID_MAINTENANCE_WINDOW_DATA')
      // `window_data` is a list, so the single window from the request is wrapped.
      cluster.maintenance.window?.push({ window_id: randomUUID(), window_data: [request.window] })
      announceCluster(world, cluster)
      return {}
    }),
    updateMaintenanceWindow: withCluster((cluster, { window_id, window_data }, world) => {
      // This is the stored object itself, so the assignment below changes the cluster.
      const window = findWindow(cluster, window_id)
      if (!window) return refuse('MAINTENANCE_WINDOW_NOT_FOUND')
      if (!isWindow(window_data)) return refuse('INVALID_MAINTENANCE_WINDOW_DATA')
      window.window_data = [window_data]
      announceCluster(world, cluster)
      return {}
    }),
    deleteMaintenanceWindow: withCluster((cluster, { window_id }) => {
      const [window, all = []] = [findWindow(cluster, window_id), cluster.maintenance.window]
      if (!window) return refuse('MAINTENANCE_WINDOW_NOT_FOUND')
      // Checked after the search, so an unknown id is reported as such even when one window is
      // left. A cluster that has windows can never lose its last one.
      if (all.length === 1) return refuse('LAST_MAINTENANCE_WINDOW')
      removeFrom(all, window)
      return {}
    }),
    updateMaintenanceStrategy: withCluster((cluster, { strategy }, world) => {
      cluster.maintenance.strategy = strategy
      announceCluster(world, cluster)
      return {}
    }),
  }),

  ...implement(ProtectedClusterServiceHttpClient, {
    // The 404 comes before `move`, which thus always gets a stored cluster.
    updateClusterDisplayRank: (request, world, call) =>
      move(findCluster(world, request.cluster_id) ?? call.fail(404), request),
    // The count is sent as text, not as a number.
    getClustersCount: (_, world) => ({ count: String(clusters(world).length) }),
  }),

  ...implementPath('GET', kubeconfigPath('{id}'), ({ id }, world, call) => {
    // The route is built by the same `kubeconfigPath` that fills the cluster's `kubeconfig` field,
    // so the link and the route change together.
    const cluster = findCluster(world, id) ?? call.fail(404)
    call.setHeader('content-type', 'application/yaml')
    call.setHeader('content-disposition', `attachment; filename="kubeconfig-${cluster.slug}.yaml"`)
    return Buffer.from(kubeconfigOf(cluster))
  }),
]
