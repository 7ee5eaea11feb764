/** What can be done to the groups and nodes of the store's cluster. Each tells of its success and throws its failure. */
import { attempt } from '@/core/changes/outcome'
import { accept, ifRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { NodeInfo, WorkerGroup } from '@/service-definitions/k8s.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { groupName } from '../model/paths'
import { k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'

interface GroupChange {
  /** Fails with what `refusalOf` makes of the service's refusal. */
  send(target: { cluster_id: string; id: string }, refusalOf: (error?: { code: string }) => Error): Promise<unknown>
  /** Stands until the reload, which may fail: what is on its way out must not be offered again. */
  show?(group: WorkerGroup): WorkerGroup
  success: string
  failure: string
  /** Told after a lost reply, where the change must not simply be sent again. */
  doubt?: string
}

async function changeGroup(
  { id }: WorkerGroup,
  { send, show = (group) => group, success, failure, doubt }: GroupChange,
) {
  const { cluster, resources } = useK8sStore()
  const target = { cluster_id: cluster?.id ?? '', id }
  const change = () => attempt(() => send(target, (error) => k8sRefusal(error, failure)), { failure, doubt })
  await resources.groups.change(change, {
    show: (all) => all.map((group) => (group.id === id ? show(group) : group)),
    reload: true,
  })
  showNotification({ type: 'success', message: success })
}

export const restartNode = (group: WorkerGroup, node: NodeInfo) =>
  changeGroup(group, {
    send: (target, refusalOf) =>
      accept(useK8sStore().api.workerGroup.rebootNode({ ...target, node_id: node.id }), 'group', refusalOf),
    success: t('Нода {0} перезапущена', [node.name]),
    failure: t('Ошибка, ноду {0} не удалось перезапустить', [node.name]),
    doubt: t('Ответ сервера не получен: нода {0} могла перезапуститься. Проверьте её, прежде чем перезапускать снова', [
      node.name,
    ]),
  })

/** The service puts a new node in the place of one that is deleted. */
export const recreateNode = (group: WorkerGroup, node: NodeInfo) =>
  changeGroup(group, {
    send: (target, refusalOf) =>
      accept(useK8sStore().api.workerGroup.deleteNode({ ...target, node_id: node.id }), 'node_success', refusalOf),
    show: (shown) => ({
      ...shown,
      node_info: shown.node_info?.map((other) => (other.id === node.id ? { ...other, status: 'REMOVING' } : other)),
    }),
    success: t('Нода {0} пересоздана', [node.name]),
    failure: t('Ошибка, ноду {0} не удалось пересоздать', [node.name]),
    doubt: t('Ответ сервера не получен, но нода {0} могла быть пересоздана. Проверьте список нод', [node.name]),
  })

export const deleteGroup = (group: WorkerGroup) =>
  changeGroup(group, {
    send: (target, refusalOf) =>
      accept(useK8sStore().api.workerGroup.deleteWorkerGroup(target), 'success', refusalOf).catch(
        ifRefused('WORKER_GROUP_NOT_FOUND'),
      ),
    show: (shown) => ({ ...shown, status: 'REMOVING' }),
    success: t('Worker-группа {0} успешно удалена', [groupName(group)]),
    failure: t('Не удалось удалить группу {0}. Пожалуйста, повторите или напишите в поддержку.', [groupName(group)]),
  })
