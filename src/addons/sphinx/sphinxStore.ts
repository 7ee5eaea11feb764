import { computed } from 'vue'
import { settings } from '@/config'
import { attempt } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError } from '@/core/errors/errors'
import { accept, ifRefused, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import type { Refusal } from '@/service-definitions/defineService'
import {
  SphinxServiceHttpClient,
  type IndexSchedule,
  type Outcome,
  type SearchdInfo,
  type SphinxIndex,
  type SphinxPorts,
} from '@/service-definitions/microserviceProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore, type Topic } from '@/session/topicStore'
import { createInstance } from '../instance/createInstance'
import { IndexStatus, toSchedule, toSphinxIndexItem } from './indexItem'
import { stripIndexerBanner } from './indexing/indexerBanner'
import { validateAllowedIp } from './searchd/allowedAddress'

const { sphinx } = settings.prices
const planList = [
  { name: '300', memory_limit: 300, cost: sphinx[0], cp: 30 },
  { name: '1000', memory_limit: 1000, cost: sphinx[1], cp: 50 },
  { name: '5000', memory_limit: 5000, cost: sphinx[2], cp: 200 },
]

interface ConfigurationDraft {
  text: string
  /** The file as the editor last knew it. The store's copy follows other tabs. */
  editedFrom: string
}

/** A saved file may have gained or lost its last line break. */
const isSameText = (one: string, other: string) => one.trim() === other.trim()

function createConfiguration(topic: Topic, service: SphinxServiceHttpClient) {
  const file = topic.resource({
    empty: () => '',
    read: async (options) => (await service.getConfiguration({}, options)).configuration ?? '',
  })

  /** The refusal "INVALID_CONFIGURATION" carries the indexer's words. */
  const refusalOf = (error?: Refusal<'_' | 'INVALID_CONFIGURATION'>) =>
    new RefusalError(error, { INVALID_CONFIGURATION: error?.message && stripIndexerBanner(error.message) })

  /**
   * The service takes the whole file. Unless it `overwrites`, a file that has changed since the draft was begun is left as it
   * is: the refusal is "CHANGED_ELSEWHERE".
   */
  async function updateConfiguration(draft: ConfigurationDraft, overwrites: boolean) {
    const configuration = draft.text
    await file.edit(
      async (newest) => {
        if (!overwrites && !isSameText(newest, draft.editedFrom) && !isSameText(newest, configuration))
          throw new RefusalError('CHANGED_ELSEWHERE', {
            CHANGED_ELSEWHERE: t('Конфигурация не сохранена: пока вы её редактировали, файл изменился.'),
          })
        return accept(service.updateConfiguration({ configuration }), 'success', refusalOf)
      },
      { show: () => configuration },
    )
    draft.editedFrom = configuration
  }

  /** What the editor held when another tab of the section was opened. */
  const unsavedConfiguration = topic.state<ConfigurationDraft | undefined>(() => undefined)

  return {
    unsavedConfiguration,
    configuration: computed(() => file.data),
    isConfigurationKnown: computed(() => file.isLoaded),
    loadConfiguration: () => file.load(),
    updateConfiguration,
    /** Gives the indexer's remarks. */
    async checkConfiguration(configuration: string) {
      const request = service.checkConfiguration({ configuration })
      return stripIndexerBanner((await accept(request, 'success', refusalOf)).result ?? '')
    },
  }
}

function createIndexes(topic: Topic, service: SphinxServiceHttpClient) {
  const indexes = topic.resource({
    empty: (): SphinxIndex[] => [],
    read: async (options) => (await service.getIndexes({}, options)).index ?? [],
  })
  const indexList = computed(() => indexes.data.map(toSphinxIndexItem))
  const checkedNames = topic.state((): string[] => [])
  /** Indexes that were started here and not read since: the back end may take a moment to call them "INDEXING". */
  const startedNames = topic.state((): string[] => [])

  async function startIndexing(names: string[]) {
    async function hasBegun() {
      const running = (await indexes.readNewest()).filter(({ status }) => status === IndexStatus.Indexing)
      return names.every((name) => running.some((index) => index.name === name))
    }
    const send = () => unlessRefused(service.startIndexing({ index_name: names }))
    await indexes.change(() => attempt(send, { done: hasBegun }))
    startedNames.value = [...startedNames.value, ...names]
  }

  const deleteIndexes = (names: string[]) =>
    indexes.change(() => unlessRefused(service.deleteIndexes({ index_name: names })))

  function showIndex(name: string, read?: SphinxIndex) {
    if (read) indexes.update((all) => all.map((index) => (index.name === name ? read : index)))
    startedNames.value = startedNames.value.filter((started) => started !== name)
  }

  /** What `change` does not name stays as the back end has it now. */
  const updateSchedule = (names: string[], change: IndexSchedule) =>
    indexes.edit((newest) => {
      const item = names.map((name) => {
        const index = newest.find((known) => known.name === name)
        if (!index) throw new AppError() // its times would be saved empty
        return { index_name: name, schedule: { ...toSchedule(index.schedule), ...change } }
      })
      return unlessRefused(service.updateIndexSchedule({ item }))
    })

  return {
    indexList,
    /** Indexes that the daemon can serve. */
    indexedList: computed(() =>
      indexList.value.filter(({ status, hasSource }) => status === IndexStatus.Indexed || !hasSource),
    ),
    checkedNames,
    checkedIndexes: computed(() => indexList.value.filter(({ name }) => checkedNames.value.includes(name))),
    loadIndexList: () => indexes.load(),
    readIndex: async (name: string, options: RequestOptions) => (await service.getIndex({ name }, options)).index,
    showIndex,
    startedNames,
    startIndexing,
    deleteIndexes,
    updateSchedule,
  }
}

function createSearchd(topic: Topic, service: SphinxServiceHttpClient) {
  const searchd = topic.resource({ empty: (): SearchdInfo => ({}), read: (options) => service.getSearchd({}, options) })
  const log = topic.resource({
    empty: () => '',
    read: async (options) => (await service.getSearchdLog({}, options)).log ?? '',
  })
  const update = (send: () => Promise<Outcome>, change: SearchdInfo) =>
    searchd.change(() => unlessRefused(send()), {
      show: (info) => ({ ...info, ...change }),
      reload: !searchd.isLoaded,
    })

  const sphinxQLError = topic.state(() => '')
  const sphinxQLHTML = topic.state(() => '')

  async function executeQuery(query: string) {
    const request = unlessRefused(service.executeQuery({ query }, noInvalidateOptions()))
    const reply = await request.catch(ifRefused('OUTPUT_LIMIT_EXCEEDED'))
    const output = reply?.success?.output ?? ''
    if (!reply) sphinxQLError.value = t('Результат запроса слишком большой для отображения')
    else if (!output) sphinxQLError.value = t('Ничего не найдено')
    else sphinxQLError.value = output.startsWith('ERROR') ? output : ''
    sphinxQLHTML.value = sphinxQLError.value ? '' : output
  }

  return {
    searchd,
    log,
    searchdRunning: computed(() => Boolean(searchd.data.running)),
    searchdAutoStart: computed(() => Boolean(searchd.data.auto_start)),
    updateSearchdStatus: (running: boolean) =>
      update(() => service.updateSearchdStatus({ status: running ? 'RUNNING' : 'STOPPED' }), { running }),
    updateSearchdAutoStart: (enabled: boolean) =>
      update(() => service.updateSearchdAutoStart({ enabled }), { auto_start: enabled }),
    sphinxQLError,
    sphinxQLHTML,
    executeQuery,
  }
}

function createExternalAccess(topic: Topic, service: SphinxServiceHttpClient) {
  const ports = topic.resource<SphinxPorts | undefined>({
    empty: () => undefined,
    read: async (options) => (await service.getPorts({}, options)).ports,
  })
  const allowed = topic.resource({
    empty: (): string[] => [],
    read: async (options) => (await service.getAllowedList({}, options)).allowed_ip ?? [],
  })

  /** The service takes the whole list. */
  const editAllowed = (change: (newest: string[]) => string[]) =>
    allowed.edit(
      async (newest) => {
        const allowed_ip = change(newest)
        await accept(service.updateAllowed({ allowed_ip }), 'success')
        return allowed_ip
      },
      { show: (_, sent) => sent },
    )

  const addAllowedIp = (address: string) =>
    editAllowed((newest) => {
      const verdict = validateAllowedIp(address, newest)
      if (verdict === true) return [...newest, address]
      throw new RefusalError('INVALID', { INVALID: { text: verdict, field: 'address' } })
    })

  return {
    portsInfo: computed(() => ports.data),
    allowedIpList: computed(() => allowed.data),
    loadPorts: () => ports.load(),
    loadAllowedIpList: () => allowed.load(),
    /** The reply names no ports: the caller loads them. */
    openPorts: () => ports.change(() => unlessRefused(service.updatePortStatus({ status: 'OPEN' })), { reload: false }),
    closePorts: () =>
      ports.change(() => unlessRefused(service.updatePortStatus({ status: 'CLOSED' })), {
        show: () => undefined,
        reload: true,
      }),
    addAllowedIp,
    removeAllowedIp: (address: string) => editAllowed((newest) => newest.filter((listed) => listed !== address)),
  }
}

export const useSphinxStore = defineTopicStore('sphinx', (topic) => {
  const service = createServiceClient(SphinxServiceHttpClient)
  const sphinx = createInstance(topic, {
    kind: 'sphinx',
    planList,
    service,
    planNameOf: ({ memory_limit }) => String(memory_limit ?? ''),
    create: (memory_limit) => service.create({ memory_limit }),
    changePlan: (memory_limit) => service.updateMemoryLimit({ memory_limit }),
  })
  const daemon = createSearchd(topic, service)

  /**
   * An instance that is starting, stopping or restarting doesn't answer, so it isn't asked. The page can do without.
   */
  async function loadSearchdInfo() {
    if (!sphinx.isAvailable.value || !sphinx.isCreated.value || sphinx.isChanging.value) return
    await daemon.searchd.load().catch((error: unknown) => {
      daemon.searchd.reset()
      GlobalErrorHandler.handleIfThrowable(error)
    })
  }

  return {
    ...sphinx,
    ...daemon,
    ...createConfiguration(topic, service),
    ...createIndexes(topic, service),
    ...createExternalAccess(topic, service),
    loadSearchdInfo,
  }
})
