/** What can be done to the groups and nodes of the store's cluster. Each tells of its success and throws its failure. */
import { failsAs, unlessDone, warnsThat } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { lookUpOptions } from '@/core/transport/requestPresets'
import type { NodeInfo, WorkerGroup } from '@/service-definitions/k8s.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { groupName } from '../model/paths'
import { k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { readGroups } from '../store/requests'
import { isGoing } from './groupRules'

interface GroupChange {
  /** Fails with what `refusalOf` makes of the service's refusal. */
  send(target: { cluster_id: string; id: string }, refusalOf: (error?: { code: string }) => Error): Promise<unknown>
  /** Whether the group, read anew, shows the change whose reply was lost. */
  isDone(now?: WorkerGroup): boolean
  /** Stands until the reload, which may fail: what is on its way out must not be offered again. */
  show?(group: WorkerGroup): WorkerGroup
  success: string
  failure: string
  /** Where a look-up may miss the change: told after a lost reply. */
  doubt?: string
}

async function changeGroup(
  { id }: WorkerGroup,
  { send, isDone, show = (group) => group, success, failure, doubt = failure }: GroupChange,
) {
  const store = useK8sStore()
  const cluster_id = store.cluster?.id ?? ''

  const attempt = () => send({ cluster_id, id }, (error) => k8sRefusal(error, failure))
  async function lookUp() {
    const groups = await readGroups(cluster_id, lookUpOptions())
    return isDone(groups.find((now) => now.id === id))
  }

  const { groups } = store.resources
  await groups
    .change(
      () =>
        attempt()
          .catch(unlessDone(lookUp))
          .catch(warnsThat(() => doubt)),
      {
        show: (all) => all.map((group) => (group.id === id ? show(group) : group)),
        reload: true,
      },
    )
    .catch((error: unknown) => {
      void groups.refresh() // a refusal often means that the screen is out of date
      return failsAs(failure)(error)
    })
  showNotification({ type: 'success', message: success })
}

const findNode = (group: WorkerGroup | undefined, { id }: NodeInfo) => group?.node_info?.find((node) => node.id === id)

export const restartNode = (group: WorkerGroup, node: NodeInfo) =>
  changeGroup(group, {
    send: (target, refusalOf) =>
      accept(useK8sStore().api.workerGroup.rebootNode({ ...target, node_id: node.id }), 'group', refusalOf),
    isDone: (now) => findNode(now, node)?.status === 'PENDING',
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
    isDone: (now) => !!now && isGoing(findNode(now, node)),
    show: (shown) => ({
      ...shown,
      node_info: shown.node_info?.map((other) => (other.id === node.id ? { ...other, status: 'REMOVING' } : other)),
    }),
    success: t('Нода {0} пересоздана', [node.name]),
    failure: t('Ошибка, ноду {0} не удалось пересоздать', [node.name]),
  })

export const deleteGroup = (group: WorkerGroup) =>
  changeGroup(group, {
    send: (target, refusalOf) => accept(useK8sStore().api.workerGroup.deleteWorkerGroup(target), 'success', refusalOf),
    isDone: isGoing,
    show: (shown) => ({ ...shown, status: 'REMOVING' }),
    success: t('Worker-группа {0} успешно удалена', [groupName(group)]),
    failure: t('Не удалось удалить группу {0}. Пожалуйста, повторите или напишите в поддержку.', [groupName(group)]),
  })
