/** Ordering a cluster or a worker group. Neither waits for a reload: the page that follows loads what it shows. */
import { useRouter } from 'vue-router'
import type { Order } from '@/billing'
import { useCloudOrder } from '@/cloud/console'
import { useVpsStore } from '@/cloud/servers'
import { useGlobalEvents } from '@/core/async/buses'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createOnce } from '@/core/changes/createOnce'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions, spareOptions } from '@/core/transport/requestPresets'
import type { ClusterInfo, NewCluster, NewWorkerGroup } from '@/service-definitions/k8s.v1'
import { GoalTracker } from '@/shell/statistics/metrics'
import { clusterListPath, clusterPath, groupName } from '../model/paths'
import { k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { listClusters, readGroups } from '../store/requests'

const freeDaysAlert = () => t('Чтобы создать кластер, необходимо <b>подтвердить отмену бесплатного периода</b>')
const failureText = () => t('Ошибка при создании. Попробуйте повторить позже.')

function refusalOf(error?: { code: string }, limits?: { maxNodes: number }) {
  void useVpsStore().resources.keys.refresh() // a chosen key may be gone, which the form then shows
  return k8sRefusal(error, failureText(), limits)
}

const withCreated = <Item extends { id: string }>(all: Item[], created: Item) =>
  all.some(({ id }) => id === created.id) ? all : [...all, created]

type OrderOf<Request> = Pick<Order<Request, unknown>, 'request' | 'price' | 'toPay' | 'reloadPrice'>

export function useClusterOrder(order: OrderOf<NewCluster>) {
  const store = useK8sStore()
  const router = useRouter()
  let counting = Promise.resolve(0)

  const sendOnce = createOnce({
    order: () => 'cluster',
    create: (request: NewCluster) => accept(store.api.cluster.createCluster(request), 'cluster', refusalOf),
    find: async ({ display_name }) =>
      (await listClusters({}, freshReadOptions())).clusters.filter((other) => other.display_name === display_name),
  })

  /** Only the statistics want to know, so nothing waits for it. */
  async function countClusters() {
    try {
      return (
        Number(
          (await store.api.protected.cluster.getClustersCount({}, { ...freshReadOptions(), ...spareOptions() })).count,
        ) || 0
      )
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      return store.clusterList.length
    }
  }

  return useCloudOrder({
    freeDaysAlert,
    before() {
      counting = countClusters()
      return true
    },
    ...order,
    // All of this is due even when the customer has left the page meanwhile.
    async send(request) {
      const created = await store.resources.clusterList.change(() => sendOnce(request), { show: withCreated })
      void counting.then((count) =>
        GoalTracker.reachGoal(count ? 'k8s-created' : 'first-k8s-created', { type: 'k8s', version: created.version }),
      )
      useGlobalEvents().emit('k8s.create', { id: created.id })
    },
    success: () => t('Запущено создание кластера'),
    accepted: () => router.push(clusterListPath),
  })
}

export function useGroupOrder(
  cluster: ClusterInfo,
  { maxNodes, ...order }: OrderOf<NewWorkerGroup> & { maxNodes: () => number },
) {
  const store = useK8sStore()
  const router = useRouter()

  const sendOnce = createOnce({
    order: () => `worker group ${cluster.id}`,
    create: (worker_group: NewWorkerGroup) =>
      accept(store.api.workerGroup.addWorkerGroup({ cluster_id: cluster.id, worker_group }), 'group', (error) =>
        refusalOf(error, { maxNodes: maxNodes() }),
      ),
    find: async ({ configuration }) =>
      (await readGroups(cluster.id, freshReadOptions())).filter(
        (other) => groupName(other) === configuration.display_name,
      ),
  })

  return useCloudOrder({
    freeDaysAlert,
    ...order,
    send: (request) => store.resources.groups.change(() => sendOnce(request), { show: withCreated }),
    success: () => t('Запущено создание worker-группы'),
    accepted: () => router.push(clusterPath(cluster, 'settings/groups')),
  })
}
