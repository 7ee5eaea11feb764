/** What the list, a project's page and the cluster's own page can all do with a cluster. */
import { useGlobalEvents } from '@/core/async/buses'
import { attempt } from '@/core/changes/outcome'
import { accept, ifRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { ClusterInfo } from '@/service-definitions/k8s.v1'
import { changesFailedText, k8sRefusal } from '../refusals'
import { useK8sStore } from './k8sStore'

export async function renameCluster(id: string, names: Required<Pick<ClusterInfo, 'display_name' | 'description'>>) {
  const { api, resources } = useK8sStore()
  const saved = await resources.clusterList.change(
    () =>
      accept(api.cluster.updateCluster({ cluster_id: id, ...names }), 'cluster', (error) =>
        k8sRefusal(error, changesFailedText()),
      ),
    { show: (clusters, changed) => clusters.map((cluster) => (cluster.id === id ? changed : cluster)) },
  )
  resources.cluster.update((shown) => (shown?.id === id ? saved : shown))
  useGlobalEvents().emit('k8s.update', { id })
}

export async function removeCluster({ id, display_name }: ClusterInfo) {
  const { api, resources } = useK8sStore()
  const failure = t('Не удалось удалить кластер {0}. Попробуйте ещё раз или обратитесь в техническую поддержку.', [
    display_name,
  ])
  const send = () =>
    accept(api.cluster.deleteCluster({ cluster_id: id }), 'cluster_success', (error) =>
      k8sRefusal(error, failure),
    ).catch(ifRefused('CLUSTER_NOT_FOUND', {}))
  await resources.clusterList.change(() => attempt(send, { failure }), {
    show: (clusters) => clusters.filter((cluster) => cluster.id !== id),
  })
  useGlobalEvents().emit('k8s.remove', { id })
}
