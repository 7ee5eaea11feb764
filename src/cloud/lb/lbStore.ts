import { computed, markRaw } from 'vue'
import { readWhole } from '@/cloud/console'
import { useGlobalEvents } from '@/core/async/buses'
import { attempt } from '@/core/changes/outcome'
import { accept, ifRefused, isRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type {
  AvailableTarget,
  Balancer,
  LbPrice,
  LbPrivateNetwork,
  LbRegion,
  PriceRequest,
  TargetQuery,
} from '@/service-definitions/lb.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { createLbApi } from './api'
import { isManaged, type OpenBalancer } from './model/balancer'
import { LB_BALANCER_LIST_LIMIT, LB_DEFAULT_LIMITS, LB_DEFAULT_REGION } from './model/constants'

interface Change {
  send(): Promise<unknown>
  /** Said when the service has given no reason. */
  failure: string
  /** Told after a lost reply, where the change can't simply be sent again. */
  doubt?: string
  event?: 'lb.update' | 'lb.remove'
}

export const useLbStore = defineTopicStore('lb', (topic) => {
  const api = markRaw(createLbApi(topic.unlessLeft))

  /** Reads all pages: clusters make a balancer for each service that they publish. */
  const getBalancerList = (options?: RequestOptions) =>
    readWhole(async (page) => {
      const { data } = await api.balancer.getBalancerList(page, options)
      return { items: data?.balancer ?? [], totalCount: data?.total ?? 0 }
    }, LB_BALANCER_LIST_LIMIT)

  /** Nothing where it is gone; an empty reply doesn't say that. */
  async function getBalancer(balancer_id: string, options = freshReadOptions()): Promise<OpenBalancer | undefined> {
    const found = api.balancer.getBalancer({ balancer_id }, options).then(({ data } = {}) => ({
      balancer: data?.balancer && { ...data.balancer, target_group: data.target_group ?? [] },
    }))
    return accept(found, 'balancer').catch(ifRefused('BALANCER_NOT_FOUND'))
  }

  const balancerList = topic.resource({ empty: (): Balancer[] => [], read: getBalancerList, showsKnownFirst: true })
  const limits = topic.resource({
    empty: () => LB_DEFAULT_LIMITS,
    async read(options) {
      const { data } = await api.configurator.getLimits({}, options)
      return {
        max_balancers: data?.max_balancers ?? LB_DEFAULT_LIMITS.max_balancers,
        reserved_listen_port: data?.reserved_listen_port ?? LB_DEFAULT_LIMITS.reserved_listen_port,
      }
    },
  })
  const regions = topic.resource({
    empty: (): LbRegion[] => [],
    read: async (options) => (await api.configurator.getRegions({}, options)).data?.region ?? [],
  })
  const targets = topic.resource({
    empty: (): AvailableTarget[] => [],
    read: async (options, query: TargetQuery) =>
      (await api.configurator.getAvailableTargets(query, options)).data?.target ?? [],
  })
  const freeIps = topic.resource({
    empty: (): string[] => [],
    async read(options, region: string) {
      const { data } = await api.configurator.getFreeIpList({ region }, options)
      return data?.ip_address?.map(({ address }) => address) ?? []
    },
  })
  const privateNetwork = topic.resource({
    empty: (): LbPrivateNetwork => ({}),
    read: async (options, region: string) => (await api.configurator.getPrivateNetwork({ region }, options)).data ?? {},
  })
  const price = topic.resource({
    empty: (): LbPrice => ({}),
    keepsDataBetweenKeys: true,
    read: async (options, request: PriceRequest) => (await api.configurator.getPrice(request, options)).data ?? {},
  })

  const defaultRegion = computed(
    () => (regions.data.find(({ available }) => available) ?? regions.data.at(0))?.id ?? LB_DEFAULT_REGION,
  )
  /** Balancers that belong to clusters don't count. */
  const balancerLimitUsage = computed(() => balancerList.data.filter((balancer) => !isManaged(balancer)).length)
  const isMaxBalancers = computed(
    () => limits.isLoaded && balancerList.isLoaded && balancerLimitUsage.value >= limits.data.max_balancers,
  )

  /** Empty while there is room. */
  const limitText = computed(() =>
    isMaxBalancers.value
      ? t('Достигнут лимит: {0} из {1}. Для увеличения лимита обратитесь в техническую поддержку', [
          balancerLimitUsage.value,
          limits.data.max_balancers,
        ])
      : '',
  )

  /** Sends a change of a balancer or its groups and announces it, on which lists and pages reload. */
  async function change(id: string, { send, event = 'lb.update', ...endings }: Change) {
    try {
      await attempt(send, endings)
    } catch (error) {
      useGlobalEvents().emit('lb.update', { id }) // a refusal often means that the screen is out of date
      if (isRefusal(error, 'TARGET_NOT_AVAILABLE')) void targets.refresh() // the form marks which
      throw error
    }
    useGlobalEvents().emit(event, { id })
  }

  return {
    api,
    balancerList,
    limits,
    regions,
    targets,
    freeIps,
    privateNetwork,
    price,
    defaultRegion,
    balancerLimitUsage,
    isMaxBalancers,
    limitText,
    getBalancerList,
    getBalancer,
    change,
  }
})
