/** The plan and its options, in the services section of the older panel. */
import { defineService, panel } from './defineService'

export interface LegacyPlanOption {
  /** "plan_multi_dom": sites, "plan_quota": disk space … */
  type: string
  name?: string
  unit?: string
  total_value?: number
  /** The product of both is what one added step brings. */
  count?: number
  step?: number
  /** Under this id a change of the option is ordered; without one it can't be changed. */
  fast_add_adoption_id?: number
}
export interface LegacyPlan {
  id: number
  name?: string
  is_current_plan?: boolean
  options?: Record<string, LegacyPlanOption | undefined>
}
export interface CurrentServicesInfo {
  availablePlans?: LegacyPlan[]
  is_vip?: boolean
  is_bitrix?: boolean
  switch_scheduled?: { plan?: string }
  promo?: boolean
}
/** Ordered changes of a plan, by option type and adoption id; a negative number of steps reduces the option. */
export interface PlanOptionsChange {
  fast_options?: Record<string, Record<string, number>>
  extra_options?: Record<string, Record<string, 1>>
  start_at_night?: boolean
}
export interface PlanRates {
  total_rate_day?: number
  total_rate_month?: number
  total_rate_year?: number
}
export interface PlanCalculation {
  options?: Record<string, LegacyPlanOption>
  /** What the change costs at once. */
  to_charge?: number
  free_days?: number
  /** By payment period: 0 month, 1 year, 2 day. */
  discount_rates?: PlanRates[]
}

export class LegacyServicesClient extends defineService('legacy.LegacyServicesClient', {
  getCurrentInfo: panel<{ showTimeline: boolean }, CurrentServicesInfo>('services', 'get_current_info', {
    invalidateCache: false,
  }),
  calculatePlanOptions: panel<{ plan_id: number; showTimeline: 0 | 1; options?: PlanOptionsChange }, PlanCalculation>(
    'services',
    'calculate_plan_options',
    { invalidateCache: false },
  ),
  /** Refuses with one of `CommitPlanErrorCode`. */
  commitPlan: panel<{ plan_id: number; options?: PlanOptionsChange }, object>('services', 'commit_plan'),
}) {}

export const CommitPlanErrorCode = {
  STARTED: 10,
  PLANNED: 11,
  CHANGE_IS_NOT_ALLOWED: 13,
  PLAN_IS_NOT_ALLOWED: 14,
  NEED_SUPPORT: 15,
  PERSONAL_PLAN: 6035011,
  INSUFFICIENT_FUNDS: 12003,
} as const
