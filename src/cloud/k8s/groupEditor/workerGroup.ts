import { generateDefaultName } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { NewWorkerGroup, WorkerGroup, WorkerGroupConfiguration } from '@/service-definitions/k8s.v1'
import { sum } from '../nodes/figures'

/** Another group of the same cluster: one that exists, or one that is ordered along. */
export type Sibling = WorkerGroup | NewWorkerGroup

const configurationOf = (sibling: Sibling) =>
  ('id' in sibling ? sibling.group_configuration : sibling.configuration) ?? {}

export const nodeCountOf = (sibling: Sibling) =>
  ('id' in sibling && sibling.node_info?.length) || Number(configurationOf(sibling).node_count) || 0

/** The room that these groups leave in a cluster of at most `max` nodes. */
export const nodesLeft = (max: number, groups: Sibling[]) => Math.max(0, max - sum(groups.map(nodeCountOf)))

export const newWorkerGroup = (configuration: WorkerGroupConfiguration = {}): NewWorkerGroup => ({
  configuration: { node_count: 1, display_name: generateDefaultName(25, undefined, true), ...configuration },
})

export const judgeNodeCount = (count = 0, max: number) =>
  (count >= 1 && count <= max) || t('Укажите количество нод от 1 до {0}', [max])

export function judgeGroupName(name: string | undefined, siblings: Sibling[]) {
  if (!name) return true
  if (siblings.some((sibling) => configurationOf(sibling).display_name === name))
    return t('Имена групп должны быть уникальны')
  return (
    /^[a-z][a-z\d-]{1,30}[a-z\d]$/.test(name) ||
    t(
      'Название должно содержать от 3 до 32 символов: только строчные буквы нижнего регистра (a-z), цифры (0-9) и дефисы (-), начинаться с буквы и не заканчиваться дефисом',
    )
  )
}
