import { useService } from '@/core/services'
import { PendingActionQueue, PendingActionType } from '@/shell/routing/pendingActions'
import { newWorkerGroup } from '../groupEditor/workerGroup'

const fieldsOf = (value: unknown) => (value && typeof value === 'object' ? (value as Record<string, unknown>) : {})
const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined)
const countOf = (value: unknown) => (Number.isInteger(Number(value)) && Number(value) > 0 ? Number(value) : undefined)

function groupOf(ordered: unknown) {
  const { nodeCount, configuration } = fieldsOf(ordered)
  const { cpuCores, memorySize, diskSize } = fieldsOf(fieldsOf(configuration).params)
  const node = { cpu: countOf(cpuCores), memory_mb: countOf(memorySize), nvme_size: countOf(diskSize) }
  return newWorkerGroup({
    node_count: countOf(nodeCount) ?? 1,
    worker_group_node_config: Object.values(node).every(Boolean) ? node : undefined,
  })
}

/** The cluster that was put together on the provider's site before signing in. It is handed out once. */
export function takePendingCluster() {
  const action = useService(PendingActionQueue).take(PendingActionType.CloudK8s)
  if (!action) return undefined
  const { configuration, regionId, workerGroups } = fieldsOf(action.body)
  return {
    configurationName: textOf(fieldsOf(configuration).id),
    region: textOf(regionId),
    groups: Array.isArray(workerGroups) ? workerGroups.map(groupOf) : undefined,
  }
}

export type PendingCluster = NonNullable<ReturnType<typeof takePendingCluster>>
