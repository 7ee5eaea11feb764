/** The movements of an account in this year and the last. They add up to its balance. */
import { LegacyPayClient, type PayEntry, type PayYear } from '@/service-definitions/pay.legacy'
import { customer, customerRecord, money } from '../account/customer'
import { day } from '../server/dates'
import { implement } from '../server/implement'
import type { World } from '../server/world'

const twoDigits = (number: number) => String(number).padStart(2, '0')

function entriesOf(world: World, month: number, isCurrent: boolean): PayEntry[] {
  const { plan, dailyRate } = customer(world)
  const planCost = dailyRate * 30
  // The record's daily rate covers more than the plan's; the difference is shown as the cost of
  // services.
  const otherCost = customerRecord(world).dailyRate * 30 - planCost
  const entry = (SUM: number, COMMENT: PayEntry['COMMENT'], DYNAMIC = false) => ({
    DATE: [twoDigits(month), '01'],
    SUM: SUM.toFixed(2),
    COMMENT,
    DYNAMIC,
  })
  // The three cancel out: with 300 for the plan and 150 for services, the payment is 450 and the
  // month comes to 0.
  return [
    entry(-otherCost, 'Облачные и дополнительные <a href="/services">услуги</a>', isCurrent),
    entry(-planCost, [`Абонентская плата\nТариф <b>${plan.name}</b>`]),
    entry(planCost + otherCost, 'Оплата банковской картой'),
  ]
}

export default implement(LegacyPayClient, {
  getListPay(_, world) {
    const [thisYear, thisMonth] = day().split('-').map(Number) as [number, number]
    const years: PayYear[] = [thisYear, thisYear - 1].map((YEAR) => {
      // This year ends at the current month, last year at December. Months run backwards, so in
      // March they are 3, 2, 1.
      const last = YEAR === thisYear ? thisMonth : 12
      const months = Array.from({ length: last }, (_, index) => last - index)
      return {
        YEAR,
        MONTHS: months.map((MONTH) => ({ MONTH, DATA: entriesOf(world, MONTH, YEAR === thisYear && MONTH === last) })),
      }
    })
    // The last month listed for last year is its January. As every month comes to 0, this opening
    // entry alone makes the total equal the balance.
    years[1]!.MONTHS.at(-1)!.DATA.push({
      DATE: ['01', '01'],
      SUM: money(world).balance,
      COMMENT: 'Остаток на начало года',
    })
    return years
  },
  getPlanPromoCosts: () => ({}),
  getCurrentInfo: () => ({}),
})
