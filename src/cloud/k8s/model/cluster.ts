import type { ClusterInfo, WorkerGroup } from '@/service-definitions/k8s.v1'
import { nodesWord } from '../nodes/figures'

export const clusterLogo = '/assets/logos/Addons/kuber-logo.png'

/** The file's name stands in a command that the customer pastes into a shell, so it holds only letters, digits and hyphens. */
export function getClusterKubeconfigName(cluster?: Pick<ClusterInfo, 'slug'>) {
  const name = cluster?.slug?.toLowerCase().replace(/[^a-z0-9-]/g, '')
  return name ? `kubeconfig-${name}.yaml` : undefined
}

export const countNodes = (groups: WorkerGroup[] = []) =>
  groups.reduce((sum, group) => sum + (Number(group.group_configuration?.node_count) || 0), 0)

export const groupsPriceDay = (groups: WorkerGroup[] = []) =>
  groups.reduce((sum, { price_day }) => sum + (Number(price_day) || 0), 0)

/** The cluster and its worker groups together. */
export const clusterPriceDay = ({ price_day, worker_group }: ClusterInfo) =>
  (Number(price_day) || 0) + groupsPriceDay(worker_group)

export const nodeCountText = (count: number) => `${count}\u00A0${nodesWord(count)}`

/** Its version and its size, as far as they are known. */
export const clusterFigures = ({ version, worker_group }: ClusterInfo) =>
  [version && `v${version}`, worker_group && nodeCountText(countNodes(worker_group))].filter(Boolean).join(' · ')
