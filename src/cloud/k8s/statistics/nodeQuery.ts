/** How an address names a node for the statistics page: its group's name, a hyphen and its place in the group. */
import type { LocationQuery } from 'vue-router'
import type { WorkerGroup } from '@/service-definitions/k8s.v1'
import { groupName } from '../model/paths'

export const nodeQuery = (group: WorkerGroup, index: number) => ({
  nodeId: `${groupName(group)}-${index}`,
  scrollTo: 'nodes',
})

export function findQueriedNode(groups: WorkerGroup[], { nodeId }: LocationQuery) {
  const [, name, index] = /^(.*)-(\d+)$/.exec(String(nodeId)) ?? []
  const group = groups.find((candidate) => groupName(candidate) === name)
  return { group, node: group?.node_info?.[Number(index)] }
}
