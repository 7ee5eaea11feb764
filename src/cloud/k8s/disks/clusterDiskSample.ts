/** No service lists the disks of a cluster. The page shows these made-up ones, spread over the cluster's real nodes. */
import type { MountedResource, Service } from '@/service-definitions/cloud.v1'
import type { NodeInfo } from '@/service-definitions/k8s.v1'

interface Volume {
  name: string
  size: number
  node?: NodeInfo
  mount_status?: MountedResource['mount_status']
  status?: Service['status']
}

export function buildClusterDiskSample(nodes: NodeInfo[], region?: string): Service[] {
  const volumes: Volume[] = [
    { name: 'pvc-postgres-data', size: 20, node: nodes[0] },
    { name: 'pvc-redis-data', size: 10, node: nodes[1] ?? nodes[0] },
    { name: 'pvc-backups', size: 100, node: nodes[0], mount_status: 'MOUNTING' },
    { name: 'pvc-logs-archive', size: 50 },
    { name: 'pvc-legacy-uploads', size: 30, status: 'SUSPENDED' },
    ...Array.from({ length: 27 }, (_, k) => ({
      name: `pvc-data-${k + 1}`,
      size: 10 * ((k % 5) + 1),
      node: k % 3 ? nodes[k % (nodes.length || 1)] : undefined,
    })),
  ]
  return volumes.map(({ name, size, node, mount_status = 'MOUNTED', status = 'RUNNING' }, place) => {
    const id = `k8s-disk-${place}`
    return {
      id,
      slug: id,
      display_name: name,
      status,
      type: 'NETWORK_DRIVE',
      region,
      created_at: new Date(Date.UTC(2026, 9, 1, place)).toISOString(),
      network_drive: {
        id,
        size,
        storage_class: 'NVME',
        mounted_resource: node && { service_id: node.id, mount_status },
      },
    }
  })
}
