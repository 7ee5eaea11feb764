import type { LocationQueryValue } from 'vue-router'

/** The cashback in percent that a link to the payment page promises; nothing for what no such link holds. */
export function parseBonus(bonus: LocationQueryValue | LocationQueryValue[] | undefined) {
  if (typeof bonus !== 'string' || !/^(100|\d{1,2}(\.\d{1,2})?)$/.test(bonus)) return undefined
  return Number(bonus)
}
