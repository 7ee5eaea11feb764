/** Worker groups and their nodes. */
import { randomUUID } from 'node:crypto'
import type {
  LabelsConfiguration,
  NewWorkerGroup,
  NodeInfo,
  TaintsConfiguration,
  WorkerGroup,
  WorkerGroupConfiguration,
} from '@/service-definitions/k8s.v1'
import { nextId, type World } from '../../server/world'
import { kopecks, now } from '../account'
import { sshKeys } from '../servers'
import { forbiddenLabels, limits, workerNodeOf, workerPrice } from './offer'

/**
 * Both fields are required here, as `configure` and `settle` read them without checking.
 */
export interface StoredGroup extends WorkerGroup {
  group_configuration: WorkerGroupConfiguration
  node_info: NodeInfo[]
}

/**
 * Name and addresses come later, from `settle`. An unnamed node is how it tells a new one.
 */
export const newNode = (): NodeInfo => ({
  id: randomUUID(),
  name: '',
  status: 'PENDING',
  created_at: now().slice(0, 19),
})

/**
 * One node's daily price times the count. A configuration that isn't sold is priced as a node with
 * no CPU, memory or disk.
 */
export const groupPriceDay = (configuration: WorkerGroupConfiguration) =>
  kopecks(workerPrice(workerNodeOf(configuration) ?? {}).price_day * (configuration.node_count ?? 0))

/** Nodes come and go until `settle`. */
export function configure(group: StoredGroup, configuration: WorkerGroupConfiguration) {
  const count = configuration.node_count ?? 0
  // Compared with the nodes before any are added, so it has to come before the loop. An unchanged
  // count is reported as SCALING_UP too.
  group.status = count < group.node_info.length ? 'SCALING_DOWN' : 'SCALING_UP'
  group.group_configuration = { ...configuration, node_config: workerNodeOf(configuration) }
  group.price_day = groupPriceDay(configuration)
  while (group.node_info.length < count) group.node_info.push(newNode())
  // Nodes past the count are only marked and stay in the list: going from 3 to 1 marks the second
  // and third. The price above is already that of the new count.
  for (const node of group.node_info.slice(count)) node.status = 'REMOVING'
}

/** Every node that was on its way has arrived or gone. `nameOf` gets its place in the group, from 1. */
export function settle(group: StoredGroup, nameOf: (place: number) => string | number = nextId) {
  group.status = 'RUNNING'
  // Removed nodes go first, so that the places given below count only those that stay.
  group.node_info = group.node_info.filter(({ status }) => status !== 'REMOVING')
  group.node_info.forEach((node, index) => {
    // Other states are kept: a STOPPED node stays stopped.
    if (node.status === 'PENDING') node.status = 'RUNNING'
    // A named node has been through here before and keeps its name and addresses.
    if (node.name) return
    // Keeps the last part of the address between 2 and 251: an id of 249 gives 251, and 250 starts
    // again at 2.
    const host = (nextId() % 250) + 2
    node.name = `${group.group_configuration.display_name}-${nameOf(index + 1)}`
    Object.assign(node, { local_ip: `10.16.32.${host}`, public_ip: `192.0.2.${host}` })
  })
}

/**
 * Starts with no nodes, so `configure` sees growth and fills the list with PENDING ones. The group
 * is not running until `settle` is called on it.
 */
export function newGroup({ configuration, label_config, taint_config, autohealing_config }: NewWorkerGroup) {
  const group: StoredGroup = {
    id: randomUUID(),
    group_configuration: {},
    node_info: [],
    label_info: label_config,
    taint_info: taint_config,
    autohealing_info: autohealing_config,
  }
  configure(group, configuration)
  return group
}

/** `others`: of the cluster's other groups. */
export function configurationFault(world: World, wanted: WorkerGroupConfiguration, others: WorkerGroupConfiguration[]) {
  // `others` must leave out the group that is being changed, or it would clash with its own name
  // and have its nodes counted twice.
  const { display_name, node_count = 0, ssh_keys = [] } = wanted
  const total = others.reduce((sum, other) => sum + (other.node_count ?? 0), node_count)
  if (others.some((other) => other.display_name === display_name)) return 'DUPLICATE_NAME'
  // `node_config` is worked out by `configure` from the preset or the chosen node, so a request
  // may not bring its own.
  if (!display_name || wanted.node_config || !workerNodeOf(wanted)) return 'INVALID_NODE_CONFIG'
  // The limit is for the whole cluster: with 30 nodes in the other groups, 10 more fit and 11 do
  // not.
  if (!Number.isInteger(node_count) || node_count < 1 || total > limits.nodes_per_cluster_limit)
    return 'INVALID_NODE_COUNT'
  if (!ssh_keys.every((id) => sshKeys(world).some((key) => key.id === id))) return 'INVALID_SSH_KEY'
}

/**
 * An optional prefix with a slash, then a name of 1 to 63 characters: a letter or digit at both
 * ends and up to 61 between them, where dots, hyphens and underscores may stand too.
 */
const isKey = (key = '') => /^([a-z\d.-]+\/)?[a-z\d]([\w.-]{0,61}[a-z\d])?$/i.test(key)
/**
 * An entry that ends with a slash bars every key under it, such as "k8s.io/role". Any other bars
 * just that key, so "zorun-group-2" is allowed.
 */
const isForbidden = (key = '') =>
  forbiddenLabels.some((entry) => (entry.endsWith('/') ? key.startsWith(entry) : key === entry))

/** Why the labels are refused. Labels that are switched off aren't checked. */
export const labelsFault = ({ enabled, label_info = [] }: LabelsConfiguration = {}) =>
  enabled && label_info.some(({ key }) => !isKey(key) || isForbidden(key)) ? 'INVALID_LABEL_DATA' : undefined
/**
 * A missing effect is treated like "_", the value for none chosen, and either one is refused.
 */
export const taintsFault = ({ enabled, taint_info = [] }: TaintsConfiguration = {}) =>
  enabled && taint_info.some(({ key, effect = '_' }) => !isKey(key) || effect === '_')
    ? 'INVALID_TAINT_DATA'
    : undefined
