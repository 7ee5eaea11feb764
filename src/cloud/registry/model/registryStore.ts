import { computed, markRaw } from 'vue'
import type { CloudEvents } from '@/cloud/console'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { Registry, RegistryPrice } from '@/service-definitions/registry.v1'
import type { Region } from '@/service-definitions/vps.v1'
import { defineTopicStore } from '@/session/topicStore'
import { REGISTRY_DEFAULT_LIMITS, REGISTRY_DEFAULT_REGION } from './constants'
import { lockedBy } from './locks'
import { createRegistryApi, unexplained } from './registryApi'
import { registryChanges } from './registryChanges'
import { registryReads } from './registryReads'

export const registryEvents: CloudEvents = { busTopic: 'registry', livePrefix: 'cloud.registry.registry.' }

export const useRegistryStore = defineTopicStore('registry', (topic) => {
  const api = markRaw(createRegistryApi())
  const reads = registryReads(api)

  const registryList = topic.resource({ empty: (): Registry[] => [], read: (options) => reads.listRegistries(options) })
  const limits = topic.resource({
    empty: () => REGISTRY_DEFAULT_LIMITS,
    async read(options) {
      const { account_limit } = await api.configurator.getLimits({}, options)
      return { ...REGISTRY_DEFAULT_LIMITS, ...account_limit }
    },
  })
  const regions = topic.resource({
    empty: (): Region[] => [],
    read: async (options) => (await api.configurator.listRegions({}, options)).region_list?.region ?? [],
  })
  const price = topic.resource({
    empty: (): RegistryPrice | undefined => undefined,
    read: (options, region: string) => accept(api.configurator.getPrice({ region }, options), 'price', unexplained),
  })

  /** A `max` of 0 is no limit. */
  const limitUsage = computed(() => ({
    current: registryList.data.length,
    max: Number(limits.data.max_registry_count) || 0,
  }))
  /** On while the account's limit of registries is reached. */
  const createLock = computed(() => {
    const { current, max } = limitUsage.value
    return lockedBy(
      max > 0 &&
        current >= max &&
        t('Достигнут лимит: {0} из {1}. Для увеличения лимита обратитесь в техническую поддержку', [current, max]),
    )
  })

  function getDefaultRegion() {
    const priorityOf = ({ priority }: Region) => Number(priority) || 0
    const [first] = regions.data.filter(({ available }) => available).sort((a, b) => priorityOf(a) - priorityOf(b))
    return (first ?? regions.data[0])?.id ?? REGISTRY_DEFAULT_REGION
  }

  return {
    api,
    registryList,
    limits,
    regions,
    price,
    limitUsage,
    createLock,
    getDefaultRegion,
    ...reads,
    ...registryChanges(api, topic, registryList),
  }
})
