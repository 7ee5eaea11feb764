/** The account's plan: what a change costs, ordering it, and taking back one that waits for the night. */
import {
  CancelSwitchErrorCode,
  CommitPlanErrorCode,
  LegacyServicesClient,
  type LegacyPlan,
  type PlanOptionsChange,
} from '@/service-definitions/services.legacy'
import { nonPlanOptions } from '../account/billedServices'
import { customer, customerRecord, money } from '../account/customer'
import { announce } from '../account/hosting'
import {
  applyPlan,
  configure,
  dailyRateWith,
  hostingPlans,
  optionKinds,
  ownPlan,
  planSwitch,
  unlimitedSites,
  yearDiscount,
  type HostingPlan,
  type OptionType,
} from '../account/plans'
import { kopecks } from '../cloud/account'
import { implement } from '../server/implement'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'

const transferMs = 30_000

/**
 * The id comes as text and is compared as a number. Text that is no number becomes NaN, which
 * equals no id, so target is undefined just as for an unknown plan, and callers have to handle
 * that.
 */
function read({ plan_id, options }: { plan_id: string; options?: unknown }) {
  return {
    target: hostingPlans.find(({ id }) => id === Number(plan_id)),
    change: options as PlanOptionsChange | undefined,
  }
}
/**
 * Keyed by option type, so that getPlanOptionInfo can pick one option directly by the type in its
 * request.
 */
const byType = (world: World, plan: HostingPlan, change?: PlanOptionsChange) =>
  Object.fromEntries(configure(world, plan, change).options.map((option) => [option.type, option]))
const listed = (world: World, group: string): LegacyPlan[] =>
  hostingPlans
    .filter((plan) => plan.group === group)
    .map((plan) => ({ id: plan.id, name: plan.name, options: byType(world, plan) }))

/** The first day of what is added is paid at once. */
const chargeFor = (world: World, target: HostingPlan, change?: PlanOptionsChange) =>
  Math.max(0, kopecks(dailyRateWith(world, target, change) - customer(world).dailyRate))
/**
 * A year here is 365 days and a month 30, so a daily rate of 10 gives 300 and 3650, not twelve
 * months of 300. Each total is rounded on its own from the unrounded day.
 */
const ratesOf = (day: number) => ({
  total_rate_day: kopecks(day),
  total_rate_month: kopecks(day * 30),
  total_rate_year: kopecks(day * 365),
})

/**
 * Returns the first reason that applies, or undefined when the change may go ahead. It writes
 * nothing, so commitPlan can call it before it touches the balance or the plan.
 */
function commitRefusal(world: World, target: HostingPlan, change?: PlanOptionsChange) {
  const own = ownPlan(world)
  const { options } = configure(world, target, change)
  const { balance, promised } = money(world)
  if (planSwitch(world).job?.isRunning) return CommitPlanErrorCode.STARTED
  if (planSwitch(world).scheduled) return CommitPlanErrorCode.PLANNED
  if (world.kind === 'agency') return CommitPlanErrorCode.PERSONAL_PLAN
  if (!own || options.some(({ cust_options_value }) => cust_options_value < 0))
    return CommitPlanErrorCode.CHANGE_IS_NOT_ALLOWED
  // From the hosting group a customer may go to any group, while the others stay within their own:
  // vip to another vip plan passes, vip to hosting does not.
  if (own.group !== 'hosting' && own.group !== target.group) return CommitPlanErrorCode.PLAN_IS_NOT_ALLOWED
  // The first option that configure returns is read as the number of sites, so this depends on the
  // order of the options. A plan with fewer sites than are in use is refused.
  if (target !== own && options[0]!.total_value < customerRecord(world).usage.sites)
    return CommitPlanErrorCode.NEED_SUPPORT
  // A debt counts as zero funds, so a change that charges nothing passes even then. With a balance
  // of -50 and 100 promised, 50 can be spent: a charge of 40 passes and 60 is refused.
  if (chargeFor(world, target, change) > Math.max(0, balance + promised)) return CommitPlanErrorCode.INSUFFICIENT_FUNDS
}

export default implement(LegacyServicesClient, {
  getCurrentInfo(_, world) {
    const own = ownPlan(world)
    const { group, name } = customer(world).plan
    // Without a plan of its own the account gets a single entry built here, and the mapping below
    // marks it as current because own is missing.
    const plans = own ? listed(world, own.group) : [{ id: 1, name: group === 'cloud' ? 'VPS' : name }]
    const current = { is_current_plan: true, non_plan_options: nonPlanOptions(world), extra_options: [unlimitedSites] }
    const { scheduled } = planSwitch(world)
    return {
      availablePlans: plans.map((plan) => (!own || plan.id === own.id ? { ...plan, ...current } : plan)),
      is_vip: group === 'vip',
      is_bitrix: group === 'bitrix',
      switch_scheduled: scheduled && { plan: scheduled.name },
    }
  },
  // The request names groups with a suffix, so vip_host is looked up as vip. A group without plans
  // gives an empty list.
  getPlansInfo: ({ group }, world) => listed(world, group.replace('_host', '')),
  getPlanOptions: () => ({}),
  // For an unknown plan nothing is refused: the options are left undefined, the charge is 0 and
  // the rates come from what the customer pays now. Only the second of the three rates carries the
  // year discount.
  calculatePlanOptions(request, world) {
    const { target, change } = read(request)
    const day = target ? dailyRateWith(world, target, change) : customerRecord(world).dailyRate
    return {
      options: target && byType(world, target, change),
      to_charge: target ? chargeFor(world, target, change) : 0,
      free_days: customer(world).freeDays,
      discount_rates: [ratesOf(day), ratesOf(day * (1 - yearDiscount)), ratesOf(day)],
    }
  },
  getPlanOptionInfo(request, world, call) {
    const { target, change } = read(request)
    // An unknown plan and a type the plan does not have both end in a 404. The lines below read
    // option without a test, so they count on fail not returning.
    const option = (target && byType(world, target, change)[request.type]) ?? call.fail(404)
    // The price is for a pack of count units, so a price of 10 for 5 units gives a rate of 2 for
    // one.
    const { price, count } = optionKinds[request.type as OptionType]
    const added = { total_value: option.cust_options_value, rate: price / count, total_rate: option.rate }
    return {
      name: option.name,
      unit: option.unit,
      total_value: option.total_value + option.bonus_value,
      total_rate: option.rate,
      plan_options: [{ total_value: option.plan_value }],
      cust_options: added.total_value ? [{ ...added, is_custom: world.kind === 'agency' }] : [],
    }
  },
  commitPlan(request, world) {
    const { target, change } = read(request)
    if (!target) return { error_code: CommitPlanErrorCode.PLAN_IS_NOT_ALLOWED }
    const error_code = commitRefusal(world, target, change)
    if (error_code) return { error_code }
    // A change for the night only records its target; nothing is charged and applyPlan is not
    // called here. While the record stands, further commits are refused as PLANNED.
    if (change?.start_at_night) {
      planSwitch(world).scheduled = target
      return {}
    }
    // The charge is the difference from the customer's current daily rate, and the test below
    // looks at the current plan, so both have to come before applyPlan.
    money(world).balance = kopecks(money(world).balance - chargeFor(world, target, change))
    if (target.group === 'bitrix' && ownPlan(world)?.group !== 'bitrix') {
      customer(world).isMoving = true
      planSwitch(world).job = startJob(world, transferMs, () => {
        customer(world).isMoving = false
        announce(world)
      })
    }
    applyPlan(world, target, change)
    return {}
  },
  cancelSwitch(_, world) {
    const state = planSwitch(world)
    if (state.job?.isRunning) return { error_code: CancelSwitchErrorCode.ALREADY_PROCESSING }
    if (!customer(world).isMasterLogin) return { error_code: CancelSwitchErrorCode.NOT_BILLING_MASTER }
    if (!ownPlan(world)) return { error_code: CancelSwitchErrorCode.INVALID_TARGET_TYPE }
    if (customer(world).blocked) return { error_code: CancelSwitchErrorCode.MOVING_DISABLED }
    if (!state.scheduled) return { error_code: CancelSwitchErrorCode.CANNOT_CANCEL }
    // Clearing the record is all it takes to cancel, since the commit charged nothing, and it lets
    // commitPlan accept changes again.
    state.scheduled = undefined
    return {}
  },
})
