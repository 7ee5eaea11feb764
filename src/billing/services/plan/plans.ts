/** Rules of plans and their options. */
import { i18n, t } from '@/core/text/i18n'
import type {
  CurrentServicesInfo,
  LegacyPlan,
  LegacyPlanOption,
  PlanCalculation,
  PlanOptionsChange,
} from '@/service-definitions/services.legacy'

export enum PlanGroup {
  Regular = 'regular',
  Vip = 'vip',
  Bitrix = 'bitrix',
  Vps = 'vps',
}
export type PlansByGroup = Partial<Record<PlanGroup, LegacyPlan[]>>

/** The options that have a slider, in their order. */
export const PLAN_OPTION_TYPES = ['plan_multi_dom', 'plan_cp', 'plan_quota', 'plan_mysql_cp', 'mail_quota']

export function getAccountPlanGroup(isVip: boolean | undefined, isBitrix: boolean | undefined, plans: LegacyPlan[]) {
  if (isVip) return PlanGroup.Vip
  if (isBitrix) return PlanGroup.Bitrix
  return plans.some(({ name }) => name?.toLowerCase() === 'vps') ? PlanGroup.Vps : PlanGroup.Regular
}

/** A plan option with this value is unlimited. */
export const MAX_INT32 = 2_147_483_647

type OptionHolder = Pick<LegacyPlan, 'options'>

export const optionsOf = (holder?: OptionHolder) => PLAN_OPTION_TYPES.flatMap((type) => holder?.options?.[type] ?? [])

export const isUnlimited = ({ total_value = 0 }: Pick<LegacyPlanOption, 'total_value'>) => total_value >= MAX_INT32

/** The back end names options and units in Russian. */
export const translateName = (name = '') => (i18n.global.te(name) ? t(name) : name)

const orderedValue = ({ plan_value = 0, cust_options_value = 0 }: LegacyPlanOption) => plan_value + cust_options_value

/** Options with individual terms are changed by the support alone. */
export function sliderOf(option: LegacyPlanOption) {
  const {
    plan_value = 0,
    cust_options_value = 0,
    count = 0,
    step = 0,
    max_qty = 0,
    locked,
    has_custom_options,
  } = option
  const min = plan_value + (cust_options_value % count || 0)
  const max = min + count * max_qty
  const isDisabled = !max_qty || Boolean(locked || has_custom_options) || isUnlimited(option)
  return { min, max, step: step * count, isDisabled, value: orderedValue(option) }
}

/** The change with one slider moved to `value`. Steps count from the `baseline`, the options before any change. */
export function withSliderAt(
  change: PlanOptionsChange | undefined,
  baseline: LegacyPlanOption[],
  option: LegacyPlanOption,
  value: number,
): PlanOptionsChange | undefined {
  const before = baseline.find(({ type }) => type === option.type)
  if (!before || !option.fast_add_adoption_id) return undefined
  const steps = (value - orderedValue(before)) / sliderOf(option).step
  const own = { [option.fast_add_adoption_id]: Number.isFinite(steps) ? steps : 0 }
  return { fast_options: { ...change?.fast_options, [option.type]: own } }
}

export const hasSteps = (change?: PlanOptionsChange) =>
  Object.values(change?.fast_options ?? {}).some((steps) => Object.values(steps).some(Boolean))

const amountsOf = (holder: OptionHolder) => String(optionsOf(holder).map(({ total_value }) => total_value))
export const hasSameAmounts = (one: OptionHolder, other: OptionHolder) => amountsOf(one) === amountsOf(other)

/**
 * Whether amounts and rates are still as shown. The sum that is charged at once may be lower by now: it covers the rest of the
 * day.
 */
export const hasSameTerms = (shown: PlanCalculation, fresh: PlanCalculation) =>
  hasSameAmounts(shown, fresh) &&
  JSON.stringify(shown.discount_rates) === JSON.stringify(fresh.discount_rates) &&
  (fresh.to_charge ?? 0) <= (shown.to_charge ?? 0)

export const findCurrentPlan = ({ availablePlans }: CurrentServicesInfo) =>
  availablePlans?.find(({ is_current_plan }) => is_current_plan)
