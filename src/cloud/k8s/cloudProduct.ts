/** What the cloud console knows of clusters. */
import {
  billedGroup,
  changesByEvent,
  cloudEntity,
  projectEntry,
  type CloudProduct,
  type EntityKind,
  type ProjectSource,
} from '@/cloud/console'
import { allOf, equals, oneOf, search } from '@/core/listLanguage'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { ClusterInfo } from '@/service-definitions/k8s.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { clusterLogo, clusterPriceDay } from './model/cluster'
import { clusterCreatePath, clusterPath } from './model/paths'
import { k8sRefusal } from './refusals'
import { createApi, listClusters } from './store/requests'

const clusterEntity = (cluster: ClusterInfo) =>
  cloudEntity(cluster, { type: 'K8S', avatarType: 'K8S', icon: clusterLogo, href: clusterPath(cluster) })

const list = async (filter: string, options?: RequestOptions) =>
  (await listClusters({ filter, sort: 'display_rank.pin' }, options)).clusters.map(clusterEntity)

const kind: EntityKind = {
  type: 'K8S',
  busTopic: 'k8s',
  changeOf: changesByEvent('cloud.k8s.cluster'),
  listPinned: (options) => list(equals('ui_pinned', true), options),
  find: async (id, options) => (await list(equals('id', id), options))[0],
  async setPinned(cluster_id, ui_pinned, after_rank) {
    await accept(createApi().cluster.changePinned({ cluster_id, ui_pinned, after_rank }), 'cluster', k8sRefusal)
  },
  updateRank: (cluster_id, update) =>
    accept(createApi().protected.cluster.updateClusterDisplayRank({ cluster_id, ...update }), 'display_rank'),
  moveToProject: (cluster_id, project_id) =>
    accept(createApi().cluster.bindProject({ cluster_id, project_id }), 'cluster', k8sRefusal),
}

const inProjects: ProjectSource = {
  key: 'k8s',
  filterTitle: () => 'Kubernetes',
  countIcon: 'kuber-16-outlined',
  countText: (count) => t('Кластер|Кластера|Кластеров', count),
  async list({ projectId, offset, limit, sort, search: text = '', regions = [] }, options) {
    const filter = allOf(
      equals('project_id', projectId),
      search(['display_name', 'description'], text),
      oneOf('region.id', regions),
    )
    const { clusters, totalCount } = await listClusters(
      { offset, limit, filter, sort: `${sort.key} ${sort.order}` },
      options,
    )
    const items = clusters.map((cluster) => ({ ...projectEntry(cluster), price_day: clusterPriceDay(cluster) }))
    return { items, totalCount }
  },
  loadCard: () => import('./list/CloudProjectsCommonCloudK8sCard.vue'),
}

export const clustersProduct: CloudProduct = {
  kind,
  inProjects,
  createEntry: () => ({
    title: t('Kubernetes-кластер'),
    description: t('Контейнерные приложения с управляемым control plane'),
    icon: 'kuber-20-outlined',
    path: clusterCreatePath,
    order: 60,
  }),
  async loadBilledGroups(options) {
    const items = (await listClusters({}, options)).clusters.map((cluster) => ({
      name: cluster.display_name ?? '',
      totalRate: clusterPriceDay(cluster),
      dateOrder: cluster.created_at,
      link: clusterPath(cluster),
      icon2x: clusterLogo,
      avatarType: 'K8S' as const,
      avatarId: cluster.id,
    }))
    return [billedGroup(t('Кластеры Kubernetes'), items)]
  },
}
