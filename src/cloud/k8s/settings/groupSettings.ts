import { useVpsStore } from '@/cloud/servers'
import { isSame } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { accept, isRefusal, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { lookUpOptions } from '@/core/transport/requestPresets'
import type { OfGroup, WorkerGroup, WorkerGroupConfiguration } from '@/service-definitions/k8s.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { entriesOf, type EntriesChange, type NodeEntries } from '../groupEditor/options/nodeEntries'
import { changesFailedText, k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { readGroups } from '../store/requests'
import { follow } from './changes'

/** A group's configuration as it is sent back. */
const sendable = (configuration: WorkerGroupConfiguration = {}): WorkerGroupConfiguration =>
  JSON.parse(JSON.stringify(configuration), (name, value) => (name === 'node_config' ? undefined : value))

/** A configuration in the parts that are edited apart. Equal parts are equal here, whether edited or received. */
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

const succeed = (message: string) => showNotification({ type: 'success', message })

/** Sends the whole configuration, unless it is in force already: each update restarts nodes. */
export async function saveConfiguration(
  target: OfGroup,
  wanted: WorkerGroupConfiguration,
  { maxNodes }: { maxNodes: number },
) {
  const { api, groups, resources } = useK8sStore()
  const configuration = joinParts(partsOf(wanted))
  const isSaved = (all: WorkerGroup[]) =>
    isSame(partsOf(all.find(({ id }) => id === target.id)?.group_configuration), partsOf(configuration))
  if (isSaved(groups)) return

  const send = (request = configuration) =>
    unlessRefused(api.workerGroup.updateWorkerGroupConfiguration({ ...target, configuration: request }), (error) =>
      k8sRefusal(error, changesFailedText(), { maxNodes }),
    )
  /** A key that was deleted from the account is refused, whatever is to be changed. */
  async function sendWithoutDeletedKeys(refusal: unknown) {
    if (!isRefusal(refusal, 'INVALID_SSH_KEY')) throw refusal
    const keys = await useVpsStore().loadSshKeys()
    const ssh_keys = configuration.ssh_keys?.filter((id) => keys.some((key) => String(key.id) === String(id)))
    return send({ ...configuration, ssh_keys: ssh_keys?.length ? ssh_keys : undefined })
  }
  await resources.groups.change(() =>
    attempt(() => send().catch(sendWithoutDeletedKeys), {
      done: async () => isSaved(await readGroups(target.cluster_id, lookUpOptions())) && {},
    }),
  )
}

export async function saveAutohealing(target: OfGroup, autohealing_config: { enabled?: boolean }) {
  const { api, resources } = useK8sStore()
  await resources.groups.change(() =>
    unlessRefused(api.workerGroup.updateWorkerGroupAutohealing({ ...target, autohealing_config }), (error) =>
      k8sRefusal(error, changesFailedText()),
    ),
  )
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
  const group = await useK8sStore().resources.groups.edit(
    (groups) => {
      const stored = of(groups.find(({ id }) => id === target.id) ?? target)
      const sent: Promise<{ group?: WorkerGroup; error?: { code: string } }> = send(target, afterChange(stored, change))
      return accept(sent, 'group', {}, texts().failed)
    },
    { show: (groups, changed) => groups.map((group) => (group.id === changed.id ? changed : group)) },
  )
  succeed(texts()['edit' in change ? 'saved' : of(group).enabled ? 'on' : 'off'])
}
