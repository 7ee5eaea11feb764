/** The plans on offer, and the move of an account to paid hosting. */
import { aboutMoney, defineService, get, post, type Empty, type Refusal } from './defineService'

// info

export type TimelinePeriodType =
  | 'FREE'
  | 'OLD_PLAN'
  | 'TWO_YEAR_DISCOUNT'
  | 'OLD_PLAN_TWO_YEAR_DISCOUNT'
  | 'ONE_YEAR_DISCOUNT'
  | 'OLD_PLAN_ONE_YEAR_DISCOUNT'
  | 'COMMON'

export class InfoServiceHttpClient extends defineService('zorun.service.v1.info.InfoServiceHttpClient', {
  getInfo: get<object, object>('/v1/service/info'),
  getTimeline: get<object, { period?: { type?: TimelinePeriodType }[] }>('/v1/service/info/timeline'),
}) {}

// plan

export type PlanType =
  | 'UNKNOWN'
  | 'FREE_HOSTING'
  | 'VIRTUAL_HOSTING'
  | 'VIP_HOSTING'
  | 'DEDICATED_SERVER'
  | 'DEDICATED_SERVER_NO_ADMIN'
  | 'VPS'
  | 'PARKING'
  | 'BITRIX_HOSTING'

export interface PlanOption {
  type: string
  /** `MAX_INT32`: unlimited. */
  value?: number
  /**
   * Leave it out when the value is the unlimited mark 2147483647, which has to be caught before
   * formatting.
   */
  unit?: string
}
export interface Plan {
  id: number
  name: string
  type?: PlanType
  /**
   * May be a text, like the prices below: convert first, since "100" + 50 gives "10050".
   */
  rate?: { base?: number | string }
  /** Of one month and of one year, in roubles. */
  price?: { month?: number | string; year?: number | string }
  plan_option?: PlanOption[]
}

export class PlanServiceHttpClient extends defineService('zorun.service.v1.plan.PlanServiceHttpClient', {
  getList: get<Empty, { plan?: Plan[] }>('/v1/service/plan', aboutMoney),
}) {}

// tierSwitch

export interface TierSwitch {
  /**
   * Matches the member to fill in `TierSwitchRequest`: TO_PAID goes with `to_paid`, TO_HOSTING
   * with `to_hosting`.
   */
  switch_type?: 'TO_PAID' | 'TO_HOSTING'
  target_plan?: { plan_name?: string }[]
}
interface PersonData {
  full_name: string
  email: string
}
/**
 * Includes the name and email of a person, so an organisation sends `org_data` alone with those
 * inside.
 */
interface OrgData extends PersonData {
  taxpayer_number: string
  org_name: string
  country: string
  kpp: string | null
  legal_address: string
  postal_address: string
  org_phone_number: string
}
export interface TierSwitchRequest {
  plan_name: string
  to_paid?: { person_data?: PersonData; org_data?: OrgData }
  /**
   * Has no content; its presence is the choice. Send an empty object, and leave `to_paid` out,
   * since the type would let both through.
   */
  to_hosting?: Empty
}
export type TierSwitchErrorCode =
  | '_'
  | 'INVALID_TARGET_TYPE'
  | 'INVALID_TARGET_PLAN'
  | 'INVALID_CUSTOMER_DATA'
  | 'ALREADY_PROCESSING'

/**
 * `getStatus` is kept out of the cache because its answer changes while a move runs, and a stored
 * one could go on reporting the old state. `switch` can be refused with ALREADY_PROCESSING, so ask
 * for the status before offering the move.
 */
export class TierSwitchServiceHttpClient extends defineService(
  'zorun.service.v1.tierSwitch.TierSwitchServiceHttpClient',
  {
    getSwitches: get<Empty, { switches?: TierSwitch[] }>('/v1/service/tierSwitch/switch'),
    switch: post<TierSwitchRequest, { success?: boolean; error?: Refusal<TierSwitchErrorCode> }>(
      '/v1/service/tierSwitch/switch',
    ),
    getStatus: get<Empty, { is_processing?: boolean }>('/v1/service/tierSwitch/status', {
      defaults: { cacheable: false },
    }),
  },
) {}
