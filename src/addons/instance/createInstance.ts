import { computed, type UnwrapNestedRefs } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { Empty } from '@/service-definitions/defineService'
import type {
  InstanceChange,
  InstanceInfo,
  InstanceKind,
  ServiceInstance,
  Statistic,
} from '@/service-definitions/microserviceProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { useCustomerStore } from '@/session/customer'
import type { Topic } from '@/session/topicStore'
import { toPairs, type StatisticPair } from '../common/statistic'
import { useServiceStatus } from './serviceStatus'

export const MONEY_NOT_ENOUGH_CODE = 11

export interface ServicePlan {
  name: string
  /** Roubles a day. */
  cost: number
  /** Megabytes. */
  memory_limit: number
}

type Call<Reply> = (message?: Empty, options?: RequestOptions) => Promise<Reply>

interface InstanceOptions {
  kind: InstanceKind
  /** From the smallest to the largest. */
  planList: ServicePlan[]
  service: Record<'restart' | 'delete', Call<InstanceChange>> &
    Record<'getCpuStatistic' | 'getMemoryStatistic', Call<Statistic>> & { get: Call<InstanceInfo> }
  planNameOf(instance: ServiceInstance): string
  create(planName: string, adminPassword?: string): Promise<InstanceChange>
  changePlan(planName: string): Promise<InstanceChange>
  /** Called after the service was turned on or off. If it fails, the change still counts. */
  switched?(isOn: boolean): Promise<unknown>
}

export type InstanceStore = UnwrapNestedRefs<ReturnType<typeof createInstance>>

/** What the stores of Redis, Memcached, Tarantool and Sphinx have in common: one instance on one of a few plans. */
export function createInstance(topic: Topic, options: InstanceOptions) {
  const { kind, planList, service, planNameOf } = options
  const customerStore = useCustomerStore()

  const info = topic.resource({ empty: (): InstanceInfo => ({}), read: (request) => service.get({}, request) })
  const statistic = (method: 'getCpuStatistic' | 'getMemoryStatistic') =>
    topic.resource({
      empty: (): StatisticPair[] => [],
      read: async (request) => toPairs(await service[method]({}, request)),
    })

  const instance = computed(() => info.data[kind] ?? undefined)
  const isCreated = computed(() => instance.value !== undefined)
  const status = useServiceStatus(instance)

  const isStopping = computed(() => status.isStopping.value || instance.value?.status === 'DELETED')

  /** An empty reply is no proof that the service is off. */
  const readInstance = async () => (await service.get({}, { ...freshReadOptions(), refusesEmpty: true }))[kind]

  /** `isMade` judges the instance after a lost reply: what is paid for must not pass for refused. */
  function change(send: () => Promise<InstanceChange>, isMade: (now?: ServiceInstance) => unknown, doubt?: string) {
    async function request() {
      const answer = send().then(async ({ success, error }) => {
        const changed = success?.[kind]
        if (error?.code !== 'ALREADY_EXISTS') return { done: changed && { changed }, error }
        // An earlier press, whose answer was lost, may have done just this.
        return { done: await findMade(), error }
      })
      return accept(answer, 'done', (error) => {
        const isKnown = error?.code === 'ALREADY_EXISTS'
        return new RefusalError(
          error?.code === 'MONEY_NOT_ENOUGH' ? MONEY_NOT_ENOUGH_CODE : undefined,
          {},
          isKnown ? t('Сервис уже включен') : undefined,
        )
      })
    }
    async function findMade() {
      const now = await readInstance()
      return Boolean(isMade(now)) && { changed: now }
    }
    return info.change(() => attempt<{ changed?: ServiceInstance }>(request, { done: findMade, doubt }), {
      show: (data, { changed }) => ({ ...data, [kind]: changed }),
    })
  }

  const isOn = (planName: string) => (now?: ServiceInstance) =>
    now && planNameOf(now) === planName && !now.option_is_archived

  /** Reads balance and daily rate anew. The dialog does not wait for it. */
  const follow = (isSwitchedOn?: boolean) =>
    void Promise.resolve(isSwitchedOn !== undefined && options.switched?.(isSwitchedOn))
      .catch(() => {})
      .then(() => customerStore.reloadCustomer(true))

  async function enable(planName: string, adminPassword?: string) {
    await change(() => options.create(planName, adminPassword), isOn(planName))
    follow(true)
  }

  /** A plan that the instance has got meanwhile, in another tab or with a lost reply, is not paid for again. */
  async function changePlan(planName: string, now?: ServiceInstance) {
    const sendUnlessOn = async () => (isOn(planName)(now) ? { success: { [kind]: now } } : options.changePlan(planName))
    await change(sendUnlessOn, isOn(planName))
    follow()
  }

  /** If the reply is lost, the restart may be over before anybody can look. */
  const restart = () =>
    change(
      () => service.restart({}),
      (now) => now?.need_reload,
      t('Ответ сервера не получен: сервис мог перезагрузиться. Проверьте его, прежде чем перезагружать ещё раз'),
    )

  async function disable() {
    await change(
      () => service.delete({}),
      (now) => !now || now.need_delete,
    )
    follow(false)
  }

  return {
    kind,
    info,
    instance,
    isCreated,
    ...status,
    isStopping,
    isChanging: computed(() =>
      [status.isStarting, status.isRestarting, status.isRecreating, isStopping].some(({ value }) => value),
    ),
    isAvailable: computed(() => Boolean(info.data.available)),
    planList,
    /** A dedicated server gets the largest plan for nothing. */
    planForServer: { ...planList.at(-1)!, cost: 0 },
    planName: computed(() => (instance.value ? planNameOf(instance.value) : '')),
    memoryLimit: computed(() => Number(instance.value?.memory_limit) || 0),
    optionRate: computed(() => Number(instance.value?.option_rate) || 0),
    optionIsArchived: computed(() => Boolean(instance.value?.option_is_archived)),
    cpStatistic: statistic('getCpuStatistic'),
    memoryStatistic: statistic('getMemoryStatistic'),
    loadInfo: () => info.load(),
    /** As the back end has it now, for `changePlan`. */
    readInstance,
    enable,
    changePlan,
    restart,
    disable,
  }
}
