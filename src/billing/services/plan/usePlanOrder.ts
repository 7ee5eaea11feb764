import { useOrder, useServicesStore } from '@/billing'
import { attempt, outcomeOf } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import {
  CommitPlanErrorCode,
  PlanPaymentPeriod,
  type LegacyPlan,
  type PlanCalculation,
  type PlanRequest,
} from '@/service-definitions/services.legacy'
import { useCustomerStore } from '@/session/customer'
import { findCurrentPlan, hasSameAmounts, hasSameTerms } from './plans'

/** A change together with the price that the customer has seen for it. */
export interface PlanOffer {
  request: PlanRequest
  calculation: PlanCalculation
}

interface PlanPage {
  /** The account's own, as the page shows it. */
  currentPlan: () => LegacyPlan | undefined
  selectedPlan: () => LegacyPlan | undefined
  success: (ordered: PlanRequest) => string | undefined
  accepted: () => unknown
  /** Loads the plan anew: it may have changed, and the sliders' steps count from it. */
  outdated: () => unknown
}

export function usePlanOrder({ currentPlan, selectedPlan, success, accepted, outdated }: PlanPage) {
  const services = useServicesStore()
  const customerStore = useCustomerStore()
  let offer: PlanOffer
  /** The plan that the offer changes. A page that was left shows none. */
  let changed: LegacyPlan | undefined
  /** The name of the plan that comes at night, as it was before the order. */
  let planned: string | undefined

  function startAnew() {
    void customerStore.reloadCustomer(true)
    void outdated()
  }

  /**
   * Another device may have changed the plan since it was priced. An order that is based on the old plan would bring that one
   * back.
   */
  async function confirmTerms() {
    const [fresh, info] = await Promise.all([
      services.calculatePlanOptions(offer.request),
      services.loadCurrentServices(),
    ])
    if (!fresh) throw new AppError(t('Не удалось узнать цену, и заказ не отправлен. Попробуйте ещё раз'))
    planned = info.switch_scheduled?.plan
    if (hasSameTerms(offer.calculation, fresh) && findCurrentPlan(info)?.id === changed?.id) return true
    startAnew()
    throw new AppError(t('Условия изменились. Проверьте их и повторите'))
  }

  async function isInEffect() {
    const info = await services.loadCurrentServices()
    const night = info.switch_scheduled?.plan
    if (offer.request.options?.start_at_night) return night !== planned && night === selectedPlan()?.name
    const plan = findCurrentPlan(info)
    return plan?.id === offer.request.plan_id && hasSameAmounts(plan, offer.calculation)
  }

  const order = useOrder({
    reloadPrice: confirmTerms,
    request: () => offer.request,
    price: () => offer.calculation.discount_rates?.[PlanPaymentPeriod.Day]?.total_rate_day,
    shortCode: CommitPlanErrorCode.INSUFFICIENT_FUNDS,
    toPay: () => ({ neededBalance: offer.calculation.to_charge }),
    async send({ plan_id, options }) {
      try {
        await attempt(() => services.commitPlan(plan_id, options), { done: isInEffect })
      } catch (error) {
        // A second press would add the same steps once more, should it have gone through.
        if (outcomeOf(error) === 'unknown') startAnew()
        throw error
      }
    },
    success: () => success(offer.request),
    accepted,
  })

  async function commit(chosen: PlanOffer) {
    if (order.isLocked) return
    offer = chosen
    changed = currentPlan()
    if (await order.place()) order.reset()
  }

  return { commit, isCommitting: () => order.isLocked }
}
