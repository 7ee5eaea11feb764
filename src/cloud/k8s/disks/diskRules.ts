import { currentLocale } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { NodeInfo } from '@/service-definitions/k8s.v1'
import type { ListSort } from '@/uikit/lists/useList'

type ClusterDisk = Service & { /** What it is attached to. */ node?: NodeInfo }

export const withNodes = (disks: Service[], nodes: NodeInfo[]): ClusterDisk[] =>
  disks.map((disk) => ({
    ...disk,
    node: nodes.find(({ id }) => id === disk.network_drive?.mounted_resource?.service_id),
  }))

export function arrangeDisks(disks: ClusterDisk[], { filter, sort }: { filter?: string; sort: ListSort }) {
  const { compare } = new Intl.Collator(currentLocale())
  const textOf = (disk: ClusterDisk) => (sort.key === 'display_name' ? disk.display_name : (disk.created_at ?? ''))
  return disks
    .filter(({ node }) => !filter || !!node === (filter === 'connected'))
    .sort((a, b) => compare(textOf(a), textOf(b)) * (sort.order === 'asc' ? 1 : -1))
}
