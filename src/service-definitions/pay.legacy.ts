/** The movements of the account, in the payment section of the older panel. */
import { asRead, defineService, panel } from './defineService'

export interface PayEntry {
  /** Month and day. */
  DATE?: (number | string)[]
  /** Roubles; a charge is negative. */
  SUM: number | string
  /** Markup, alone or as the first item of a list. */
  COMMENT?: string | string[]
  /** A charge by the hour, which is still growing. */
  DYNAMIC?: boolean
}
export interface PayMonth {
  MONTH: number | string
  DATA: PayEntry[]
}
/** The newest year and month come first. */
export interface PayYear {
  YEAR: number | string
  MONTHS: PayMonth[]
}

const read = asRead.defaults

export class LegacyPayClient extends defineService('legacy.LegacyPayClient', {
  getListPay: panel<object, PayYear[]>('pay', 'get_list_pay', read),
  getPlanPromoCosts: panel<object, unknown>('pay', 'get_plan_promo_costs', read),
  getCurrentInfo: panel<object, unknown>('pay', 'get_get_current_info', read),
}) {}
