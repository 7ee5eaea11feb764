import { useVpsStore } from '@/cloud/servers'
import { isSame } from '@/core/changes/edits'
import { ifSoon } from '@/core/async/ifSoon'
import { createAbortError } from '@/core/errors/errors'
import { unlessDone } from '@/core/errors/lostReply'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { OfGroup, WorkerGroup, WorkerGroupConfiguration } from '@/service-definitions/k8s.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { areSameEntries, entriesOf, type EntriesChange, type NodeEntries } from '../groupEditor/options/nodeEntries'
import { changesFailedText, k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { readGroups } from '../store/requests'
import { follow } from './changes'

/** A group's configuration as it is sent back. */
const sendable = (configuration: WorkerGroupConfiguration = {}): WorkerGroupConfiguration =>
  JSON.parse(JSON.stringify(configuration), (name, value) => (name === 'node_config' ? undefined : value))

/** The same in the parts that are edited apart, each in one form however it came about. */
export function partsOf(configuration: WorkerGroupConfiguration = {}) {
  const {
    worker_group_configuration_preset_name: preset,
    worker_group_node_config: custom,
    display_name,
    node_count,
    ssh_keys,
    ...rest
  } = sendable(configuration)
  const isCustom = custom && !useK8sStore().getWorkerGroupPreset(preset)
  return {
    name: { display_name },
    count: { node_count },
    node: isCustom ? { worker_group_node_config: custom } : { worker_group_configuration_preset_name: preset },
    keys: { ssh_keys: ssh_keys?.length ? ssh_keys.sort() : undefined },
    rest,
  }
}

export const joinParts = (parts: ReturnType<typeof partsOf>): WorkerGroupConfiguration =>
  Object.assign({}, ...Object.values(parts))

/** `edited`, with what has changed between `before` and `now` in the parts that the customer has not touched. */
export function rebased(edited: WorkerGroupConfiguration, before: WorkerGroupConfiguration, now = before) {
  const parts = partsOf(edited)
  follow(parts, partsOf(before), partsOf(now))
  return joinParts(parts)
}

interface GroupUpdate {
  send: () => Promise<{ group?: WorkerGroup; error?: { code: string } }>
  /** Whether the group, read anew, shows the change whose reply was lost. */
  isDone: (now: WorkerGroup) => boolean
  refusalOf: (error?: { code: string }) => Error
}

const readGroup = async ({ cluster_id, id }: OfGroup) =>
  (await readGroups(cluster_id, freshReadOptions())).find((group) => group.id === id)

/** Gives the group as it is afterwards. */
function updateGroup(target: OfGroup, { send, isDone, refusalOf }: GroupUpdate) {
  async function lookUp() {
    const now = await readGroup(target)
    return now && isDone(now) && now
  }
  return useK8sStore().resources.groups.change(() => accept(send(), 'group', refusalOf).catch(unlessDone(lookUp)), {
    show: (groups, changed) => groups.map((group) => (group.id === changed.id ? changed : group)),
  })
}

const succeed = (message: string) => showNotification({ type: 'success', message })

export type ConfigurationChange = Record<'from' | 'to', WorkerGroupConfiguration>

/** The service refuses a group that names a key which the account no longer has, whatever is to be changed. */
async function withoutDeletedKeys(configuration: WorkerGroupConfiguration): Promise<WorkerGroupConfiguration> {
  const known = configuration.ssh_keys && (await ifSoon(useVpsStore().loadSshKeys()))
  const kept = configuration.ssh_keys?.filter((id) => !known || known.some((key) => String(key.id) === String(id)))
  return { ...configuration, ssh_keys: kept?.length ? kept : undefined }
}

/** The service takes the whole configuration: an old copy would undo a scaling that this page has not heard of. */
export async function saveConfiguration(
  target: OfGroup,
  { from, to }: ConfigurationChange,
  maxNodes: number,
  hasStayed: () => boolean,
) {
  const newest = await readGroup(target)
  const configuration = await withoutDeletedKeys(rebased(to, from, newest?.group_configuration))
  if (!hasStayed()) throw createAbortError()
  const isDone = (now?: WorkerGroup) => isSame(partsOf(now?.group_configuration), partsOf(configuration))
  const { workerGroup } = useK8sStore().api
  await updateGroup(target, {
    // By another device, or by a press that went unheard. Each update restarts nodes.
    send: async () =>
      isDone(newest) ? { group: newest } : workerGroup.updateWorkerGroupConfiguration({ ...target, configuration }),
    isDone,
    refusalOf: (error) => k8sRefusal(error, changesFailedText(), { maxNodes }),
  })
  succeed(t('Запущено обновление worker-группы'))
}

export async function saveAutohealing(target: OfGroup, autohealing_config: { enabled?: boolean }) {
  await updateGroup(target, {
    send: () => useK8sStore().api.workerGroup.updateWorkerGroupAutohealing({ ...target, autohealing_config }),
    isDone: (now) => !now.autohealing_info?.enabled === !autohealing_config.enabled,
    refusalOf: (error) => k8sRefusal(error, changesFailedText()),
  })
  succeed(autohealing_config.enabled ? t('Автохилинг включён') : t('Автохилинг отключён'))
}

const entryOptions = {
  labels: {
    of: ({ label_info }: WorkerGroup) => ({ entries: label_info?.label_info ?? [], enabled: !!label_info?.enabled }),
    send: (target: OfGroup, { entries: label_info, enabled }: NodeEntries) =>
      useK8sStore().api.workerGroup.updateWorkerGroupLabels({ ...target, label_config: { label_info, enabled } }),
    texts: () => ({
      failed: t('Ошибка при обновлении Labels. Попробуйте повторить позже.'),
      saved: t('Параметры labels сохранены'),
      on: t('Метки labels включены'),
      off: t('Метки labels отключены'),
    }),
  },
  taints: {
    of: ({ taint_info }: WorkerGroup) => ({ entries: taint_info?.taint_info ?? [], enabled: !!taint_info?.enabled }),
    send: (target: OfGroup, { entries: taint_info, enabled }: NodeEntries) =>
      useK8sStore().api.workerGroup.updateWorkerGroupTaints({ ...target, taint_config: { taint_info, enabled } }),
    texts: () => ({
      failed: t('Ошибка при обновлении Taints. Попробуйте повторить позже.'),
      saved: t('Параметры taints сохранены'),
      on: t('Метки taints включены'),
      off: t('Метки taints отключены'),
    }),
  },
}

export const entriesIn = (group: WorkerGroup, kind: keyof typeof entryOptions) => entryOptions[kind].of(group)

function afterChange(stored: NodeEntries, change: EntriesChange): NodeEntries {
  if ('enabled' in change) return { ...stored, ...change }
  const entries = change.edit(entriesOf(stored.entries))
  return { entries, enabled: stored.enabled && entries.length > 0 }
}

/** The service takes entries and switch together: what is not changed is taken from the newest record. */
export async function saveEntries(target: OfGroup, kind: keyof typeof entryOptions, change: EntriesChange) {
  const { of, send, texts } = entryOptions[kind]
  const group = await updateGroup(target, {
    async send() {
      const newest = await readGroup(target)
      return newest ? send(target, afterChange(of(newest), change)) : {}
    },
    isDone(now) {
      const [stored, wanted] = [of(now), afterChange(of(now), change)]
      return stored.enabled === wanted.enabled && areSameEntries(stored.entries, wanted.entries)
    },
    refusalOf: (error) => new RefusalError(error, {}, texts().failed),
  })
  succeed(texts()['edit' in change ? 'saved' : of(group).enabled ? 'on' : 'off'])
}
