/** The site profiler needs a site and some disk space of the plan. What is missing can be bought along with it. */
import { computed, reactive, ref, shallowRef } from 'vue'
import { useServicesStore } from '@/billing'
import { AppError } from '@/core/errors/errors'
import type { LegacyPlan, PlanOptionsChange } from '@/service-definitions/services.legacy'
import { useCustomerStore } from '@/session/customer'

type OptionType = 'plan_multi_dom' | 'plan_quota'
const daily = 2

export function useMissingOptions() {
  const services = useServicesStore()
  const customerStore = useCustomerStore()
  const { customer } = customerStore

  const plan = shallowRef<LegacyPlan>()
  const missing = ref<OptionType[]>([])
  /** Roubles a day, beside what the account costs already. */
  const price = ref(0)
  /** Bought while the dialog is open: never a second time. */
  const bought = new Set<OptionType>()

  const options = computed(() => missing.value.flatMap((type) => plan.value?.options?.[type] ?? []))
  const change = computed<PlanOptionsChange | undefined>(() => {
    const steps = options.value.flatMap(({ type, fast_add_adoption_id: id }) => (id ? [[type, { [id]: 1 }]] : []))
    return steps.length ? { fast_options: Object.fromEntries(steps) } : undefined
  })

  async function rateOf(options?: PlanOptionsChange) {
    const calculation = await services.calculatePlanOptions({ plan_id: plan.value!.id, options })
    return calculation?.discount_rates?.[daily]?.total_rate_day
  }

  /** `refused`: what the back end says is missing, whatever the customer's record says. */
  async function check({ hasGui, refused }: { hasGui: boolean; refused?: OptionType }) {
    const [{ availablePlans = [] }] = await Promise.all([
      services.loadCurrentServices(),
      customerStore.reloadCustomer(),
    ])
    plan.value = availablePlans.find(({ is_current_plan }) => is_current_plan)
    const lacksSite = !customer.planSitesIsInfinite() && customer.getSitesCount() >= customer.getPlanSites()
    const lacksSpace = !customer.planQuotaIsInfinite() && customer.getUserQuotaSize() >= customer.getPlanQuota()
    missing.value = (['plan_multi_dom', 'plan_quota'] as const).filter(
      (type) =>
        !bought.has(type) &&
        !hasGui &&
        plan.value?.options?.[type]?.fast_add_adoption_id &&
        (type === refused || (type === 'plan_multi_dom' ? lacksSite : lacksSpace)),
    )
    if (!change.value) return
    const [now, then] = await Promise.all([rateOf(), rateOf(change.value)])
    // Nothing is bought whose price nobody knows.
    if (now === undefined || then === undefined) throw new AppError()
    price.value = then - now
  }

  async function buy() {
    if (!change.value || !plan.value) return
    await services.commitPlan(plan.value.id, change.value)
    for (const type of missing.value) bought.add(type)
    missing.value = []
  }

  return reactive({ options, price, check, buy })
}
