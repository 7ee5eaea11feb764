/** The site profiler needs a site and some disk space of the plan. What is missing can be bought along with it. */
import { shallowRef } from 'vue'
import { useOrder, useServicesStore } from '@/billing'
import { attempt } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, createAbortError, isAbortError } from '@/core/errors/errors'
import { isRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { CommitPlanErrorCode, type LegacyPlan, type PlanOptionsChange } from '@/service-definitions/services.legacy'
import { useCustomerStore } from '@/session/customer'
import { toPrice, type Price } from '@/uikit/text/prices'

type OptionType = 'plan_multi_dom' | 'plan_quota'
const daily = 2

/** Options and their price come together or not at all: nothing is bought whose price nobody has seen. */
interface Offer {
  planId: number
  types: OptionType[]
  options: NonNullable<NonNullable<LegacyPlan['options']>[OptionType]>[]
  change: PlanOptionsChange
  /** Roubles a day, beside what the account costs already. */
  price: number
  /** What is taken from the balance at once. */
  charge: Price
  /** The option that the back end has named as missing, even if the customer's record shows room. */
  refused?: OptionType
}

export function useMissingOptions(hasGui: () => boolean) {
  const services = useServicesStore()
  const customerStore = useCustomerStore()
  const { customer } = customerStore

  const offer = shallowRef<Offer>()
  /** Options bought while the dialog is open. None is offered a second time. */
  const bought = new Set<OptionType>()

  async function costOf(plan_id: number, options?: PlanOptionsChange) {
    const calculation = await services.calculatePlanOptions({ plan_id, options })
    const rate = calculation?.discount_rates?.[daily]?.total_rate_day
    if (rate === undefined) throw new AppError()
    return { rate, charge: toPrice(calculation?.to_charge) }
  }

  async function makeOffer(refused?: OptionType): Promise<Offer | undefined> {
    const [{ availablePlans = [] }] = await Promise.all([
      services.loadCurrentServices(),
      customerStore.reloadCustomer(),
    ])
    const plan = availablePlans.find(({ is_current_plan }) => is_current_plan)
    if (!plan || hasGui()) return
    const lacks = {
      plan_multi_dom: !customer.planSitesIsInfinite() && customer.getSitesCount() >= customer.getPlanSites(),
      plan_quota: !customer.planQuotaIsInfinite() && customer.getUserQuotaSize() >= customer.getPlanQuota(),
    }
    const types = (['plan_multi_dom', 'plan_quota'] as const).filter(
      (type) => !bought.has(type) && plan.options?.[type]?.fast_add_adoption_id && (type === refused || lacks[type]),
    )
    if (!types.length) return
    const options = types.flatMap((type) => plan.options?.[type] ?? [])
    const steps = options.map(({ type, fast_add_adoption_id: id }) => [type, { [id!]: 1 }])
    const change = { fast_options: Object.fromEntries(steps) }
    const [now, then] = await Promise.all([costOf(plan.id), costOf(plan.id, change)])
    const price = then.rate - now.rate
    return { planId: plan.id, types, options, change, price, charge: then.charge, refused }
  }

  /** A failure leaves the last offer standing: without one the profiler would be turned on as if nothing were missing. */
  async function check(refused?: OptionType) {
    offer.value = await makeOffer(refused)
  }
  const checkAgain = () => check(offer.value?.refused)

  const limitOf = (type: OptionType) => (type === 'plan_quota' ? customer.getPlanQuota() : customer.getPlanSites())

  const order = useOrder({
    request: () => offer.value!,
    price: () => ({ now: offer.value?.charge, day: offer.value?.price }),
    async reloadPrice() {
      const seen = String(offer.value?.types)
      await checkAgain()
      if (!offer.value) throw createAbortError() // another tab has bought it
      if (String(offer.value.types) !== seen) throw new AppError(t('Условия изменились. Проверьте их и повторите'))
    },
    shortCode: CommitPlanErrorCode.INSUFFICIENT_FUNDS,
    toPay: () => ({ neededBalance: offer.value?.charge || offer.value?.price }),
    async send({ planId, types, change }) {
      const before = types.map(limitOf)
      const haveGrown = () => types.every((type, index) => limitOf(type) > before[index]!)
      try {
        await attempt(() => services.commitPlan(planId, change), {
          done: () => customerStore.loadCustomer({ force: true }).then(haveGrown),
        })
      } catch (error) {
        // It may have gone through all the same. What is still missing then is offered anew.
        if (!isAbortError(error) && !isRefusal(error, CommitPlanErrorCode.INSUFFICIENT_FUNDS))
          await check().catch(GlobalErrorHandler.ignoreUnlessThrowable)
        throw error
      }
      for (const type of types) bought.add(type)
      offer.value = undefined
    },
    // Told even if the profiler then fails: the plan costs more from now on.
    success: () => t('Лимиты тарифа увеличены, его стоимость изменилась'),
  })

  /** True when nothing is missing any more; false when the customer has not paid, or has to look at a new price. */
  async function buy() {
    try {
      if (offer.value && (await order.place())) order.reset()
    } catch (error) {
      if (offer.value || !isAbortError(error)) throw error
    }
    return !offer.value
  }

  return { offer, check, buy }
}
