import { useOrder, useServicesStore } from '@/billing'
import { AppError } from '@/core/errors/errors'
import { isUnanswered, unlessDone } from '@/core/errors/lostReply'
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
  /** Also when the customer has left the page meanwhile. */
  changed: (ordered: PlanRequest) => void
  accepted: () => unknown
  /** The plan may be another than the one on the screen. Steps count from it: it has to be loaded anew. */
  outdated: () => unknown
}

export function usePlanOrder({ currentPlan, changed, accepted, outdated }: PlanPage) {
  const services = useServicesStore()
  const customerStore = useCustomerStore()
  let offer: PlanOffer

  function startAnew() {
    void customerStore.reloadCustomer(true)
    void outdated()
  }

  /** Another device may have changed the plan since it was priced. Whoever adds to the old one would move back to it. */
  async function confirmTerms() {
    const [fresh, info] = await Promise.all([
      services.calculatePlanOptions(offer.request),
      services.loadCurrentServices(),
    ])
    if (!fresh) throw new AppError(t('Не удалось узнать цену, и заказ не отправлен. Попробуйте ещё раз'))
    if (hasSameTerms(offer.calculation, fresh) && findCurrentPlan(info)?.id === currentPlan()?.id) return true
    startAnew()
    throw new AppError(t('Условия изменились. Проверьте их и повторите'))
  }

  async function isInEffect() {
    const { plan_id, options } = offer.request
    const info = await services.loadCurrentServices()
    const plan = findCurrentPlan(info)
    const isChanged = plan?.id === plan_id && hasSameAmounts(plan, offer.calculation)
    const waitsForNight = options?.start_at_night && info.switch_scheduled
    if (!isChanged && !waitsForNight) return false
    await customerStore.reloadCustomer(true)
    return true
  }

  const order = useOrder({
    reloadPrice: confirmTerms,
    request: () => offer.request,
    price: () => offer.calculation.discount_rates?.[PlanPaymentPeriod.Day]?.total_rate_day,
    shortCode: CommitPlanErrorCode.INSUFFICIENT_FUNDS,
    toPay: () => ({ neededBalance: offer.calculation.to_charge }),
    async send({ plan_id, options }) {
      try {
        await services.commitPlan(plan_id, options).catch(unlessDone(isInEffect))
      } catch (error) {
        // It may have gone through all the same, and a second press would add the same steps again.
        if (isUnanswered(error)) startAnew()
        throw error
      }
      changed(offer.request)
    },
    accepted,
  })

  async function commit(chosen: PlanOffer) {
    if (order.isLocked) return
    offer = chosen
    if (await order.place()) order.reset()
  }

  return { commit, isCommitting: () => order.isLocked }
}
