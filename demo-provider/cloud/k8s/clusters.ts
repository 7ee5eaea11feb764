/** A world's clusters. Those that it starts with have the id "k8s-<slug>", and their nodes the names "<group>-<place>". */
import type { ClusterInfo, ControlPlaneChoice, NewWorkerGroup } from '@/service-definitions/k8s.v1'
import { daysAgo } from '../../server/dates'
import { startJob } from '../../server/jobs'
import { sendEvent } from '../../server/live'
import { worldState, type World } from '../../server/world'
import { startsWithCloud } from '../account'
import { belongToProjects, projectIds } from '../projects'
import { newGroup, settle, type StoredGroup } from './groups'
import { controlPlaneOf } from './offer'

/**
 * Makes both fields required, so that code such as `provision` can walk the groups without
 * checking for them.
 */
export interface StoredCluster extends ClusterInfo {
  worker_group: StoredGroup[]
  maintenance: NonNullable<ClusterInfo['maintenance']>
}

export const kubeconfigPath = (id: string) => `/v1/k8s/cluster/${id}/kubeconfig`
export const defaultNetwork = { cidr: '10.244.0.0/16', service_cluster_ip: '10.96.0.0/12', subnet_mask_node: 24 }

/** What a cluster's record tells of its control plane; nothing for one that is not sold. */
export function controlPlaneFacts(name: string, choice: ControlPlaneChoice) {
  const plane = controlPlaneOf(name, choice)
  // The record names either the preset or the node's configuration: with a preset,
  // `control_plane_node_config` is left undefined. `configuration_info` carries the node in both
  // cases.
  const preset = choice.control_plane_configuration_preset_name
  return (
    plane && {
      configuration_info: { name, node_config_info: plane.node },
      control_plane_configuration_preset_name: preset,
      control_plane_node_config: preset ? undefined : plane.node,
      price_day: plane.price_day,
    }
  )
}

/**
 * A group that is already running, for clusters that a world starts with. Without a configuration
 * in `facts` its nodes are of the preset "worker-2-4".
 */
function group(display_name: string, node_count: number, facts: Partial<NewWorkerGroup> = {}) {
  const node = facts.configuration ?? { worker_group_configuration_preset_name: 'worker-2-4' }
  // `configuration` comes after `facts` because it merges the name and the count into it; the
  // other way round, the bare one from `facts` would replace the merged one. The autohealing
  // default stands first so that `facts` can override it.
  const made = newGroup({
    autohealing_config: { enabled: true },
    ...facts,
    configuration: { display_name, node_count, ...node },
  })
  // Names the nodes by their place, "main-1" and "main-2", where `settle` would otherwise take
  // fresh ids. That keeps the names the same in every world.
  settle(made, (place) => place)
  // Cut to 19 characters, the form that `newNode` gives its dates.
  for (const started of made.node_info) started.created_at = daysAgo(9).slice(0, 19)
  return made
}

/**
 * `facts` is spread last and replaces whole fields, even with undefined, as "legacy" does to have
 * no network. Clusters that keep the default network share one object, so replace `network_info`
 * rather than change it in place.
 */
const cluster = (slug: string, display_name: string, age: number, facts: Partial<StoredCluster>): StoredCluster => ({
  id: `k8s-${slug}`,
  slug,
  display_name,
  description: '',
  region: { id: 'ru1' },
  version: '1.30',
  status: 'HEALTHY',
  ...controlPlaneFacts('base', { control_plane_configuration_preset_name: 'start' }),
  maintenance: { strategy: 'STABLE_2', window: [] },
  network_info: defaultNetwork,
  worker_group: [group('main', 1)],
  project_id: projectIds.default,
  created_at: daysAgo(age),
  kubeconfig: kubeconfigPath(`k8s-${slug}`),
  ...facts,
})

function production() {
  const worker_group = [
    group('main', 3, { label_config: { enabled: true, label_info: [{ key: 'tier', value: 'web' }] } }),
    group('workers-2', 2),
    group('workers-10', 1),
    group('cache', 1, {
      configuration: { worker_group_node_config: { cpu: 3, memory_mb: 12 * 1024, nvme_size: 30 * 1024 } },
    }),
    group('batch', 2, {
      taint_config: { enabled: true, taint_info: [{ key: 'dedicated', value: 'batch', effect: 'NO_SCHEDULE' }] },
    }),
    group('ingress', 1, { configuration: { worker_group_configuration_preset_name: 'worker-4-8' } }),
  ]
  // Index 4 is "batch", so its second node, "batch-2", is the stopped one. A group put in ahead of
  // it would shift the index.
  worker_group[4].node_info[1].status = 'STOPPED'
  const maintenance_time = { update_from: '02:00', update_to: '06:00', update_timezone: '+03:00' }
  return cluster('production', 'Production', 120, {
    description: 'Витрина и заказы',
    ...controlPlaneFacts('ha', { control_plane_configuration_preset_name: 'standard' }),
    maintenance: {
      strategy: 'FAST_1',
      window: [
        {
          window_id: 'window-production',
          window_data: [{ custom_time: { day_of_week: ['TUESDAY', 'SATURDAY'], maintenance_time } }],
        },
      ],
    },
    worker_group,
  })
}

/**
 * A function, so that each call builds new clusters and groups. "preview" takes its group straight
 * from `newGroup`, without `settle`: its two nodes stay PENDING, with no names or addresses, and
 * no job is started here to finish them. "analytics" has its own node in place of a preset, 3 CPUs
 * and 6 GB, which comes to 3 * 150 + 6 * 120 = 1170 a month for its one master.
 */
const seed = () => [
  production(),
  cluster('staging', 'Staging', 60, { region: { id: 'ru2' }, version: '1.29' }),
  cluster('analytics', 'Analytics', 30, {
    status: 'DEGRADED',
    region: { id: 'kz1' },
    ...controlPlaneFacts('base', { control_plane_node_config: { cpu: 3, memory_mb: 6 * 1024 } }),
  }),
  cluster('sandbox', 'Sandbox', 10, { status: 'FAILED' }),
  cluster('preview', 'Preview', 0.01, {
    status: 'PROVISIONING',
    worker_group: [
      newGroup({
        configuration: { display_name: 'main', node_count: 2, worker_group_configuration_preset_name: 'worker-2-4' },
      }),
    ],
  }),
  cluster('legacy', 'Legacy', 0, { version: '1.9', network_info: undefined, created_at: undefined }),
]

/**
 * A world that doesn't start with a cloud gets an empty list, not undefined, so lookups need no
 * check.
 */
export const clusters = worldState((world): StoredCluster[] => (startsWithCloud(world) ? seed() : []))
belongToProjects(clusters)

export const findCluster = (world: World, id: unknown) => clusters(world).find((found) => found.id === id)

/**
 * The event carries the id alone, not the changed record.
 */
export const announceCluster = (
  world: World,
  { id }: ClusterInfo,
  change: 'created' | 'updated' | 'removed' = 'updated',
) => void sendEvent(world, `cloud.k8s.cluster.${change}`, { id })
/**
 * The cluster's id goes along, since a group's record here doesn't say which cluster it is in.
 */
export const announceGroup = (world: World, cluster: ClusterInfo, { id }: StoredGroup) =>
  void sendEvent(world, 'cloud.k8s.workergroup.updated', { id, cluster_id: cluster.id })

export const provisioningTime = 15_000

/** The cluster is busy for a while, and healthy then. */
export function provision(world: World, busy: StoredCluster) {
  // This change is not announced here; the first event from this function comes when the job runs.
  // A caller that wants the busy status to be seen has to announce it.
  busy.status = 'PROVISIONING'
  startJob(world, provisioningTime, () => {
    // The cluster may have been removed while the job was waiting. Nothing must be settled or
    // announced for it then.
    if (!findCluster(world, busy.id)) return
    busy.status = 'HEALTHY'
    // Groups that are already RUNNING are passed over and cause no event. The others settle with
    // fresh ids in the names of their new nodes, not with places as in the seed.
    for (const member of busy.worker_group.filter(({ status }) => status !== 'RUNNING')) {
      settle(member)
      announceGroup(world, busy, member)
    }
    // Comes after the groups, so the cluster is told to be healthy once they have all settled.
    announceCluster(world, busy)
  })
}

/** A handler for a request that names a cluster. */
export const withCluster =
  <Request extends { cluster_id: string }, const Reply>(
    handle: (cluster: StoredCluster, request: Request, world: World) => Reply,
  ) =>
  (request: Request, world: World) => {
    // Looked up anew for each request, so the handler gets the cluster as it stands now. For an
    // unknown id the handler isn't run at all.
    const found = findCluster(world, request.cluster_id)
    return found ? handle(found, request, world) : { error: { code: 'CLUSTER_NOT_FOUND' as const } }
  }
