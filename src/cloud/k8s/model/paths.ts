import { currentLocale } from '@/core/text/i18n'
import type { ClusterInfo, WorkerGroup } from '@/service-definitions/k8s.v1'

type Addressed = Pick<ClusterInfo, 'slug'>
type ClusterPage =
  | 'stats'
  | 'settings'
  | 'settings/groups'
  | 'settings/groups/create'
  | 'settings/addons'
  | 'balancers'
  | 'disks'

export const clusterListPath = '/cloud/k8s/list'
export const clusterCreatePath = '/cloud/k8s/create'

export const clusterPath = ({ slug }: Addressed, page?: ClusterPage) =>
  `${clusterListPath}/${encodeURIComponent(slug)}${page ? `/${page}` : ''}`

export const groupName = (group?: WorkerGroup) => group?.group_configuration?.display_name ?? ''

/** A group called "create" has its first letter escaped, or its address would be that of the order form. */
export function groupPath(cluster: Addressed, group: WorkerGroup) {
  const segment = encodeURIComponent(groupName(group)).replace(
    /^c(?=reate$)/i,
    (c) => `%${c.charCodeAt(0).toString(16)}`,
  )
  return `${clusterPath(cluster, 'settings/groups')}/${segment}`
}

const articles = {
  creating: { ru: 'sozdanie-i-nastroyka-klastera-kubernetes', en: 'creating-and-configuring-kubernetes-cluster' },
  managing: { ru: 'upravlenie-klasterom-kubernetes', en: 'cluster-management-kubernetes' },
}
export type ManualTopic = keyof typeof articles
/** The article's name in the manual's address, which differs by language. */
export const manualArticle = (topic: ManualTopic = 'creating') => articles[topic][currentLocale()]
