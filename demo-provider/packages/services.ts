/** Plan options: what they cost, and buying more of them. */
import {
  CommitPlanErrorCode,
  LegacyServicesClient,
  type PlanOptionsChange,
} from '@/service-definitions/services.legacy'
import { customer, money } from '../account/customer'
import { implement } from '../server/implement'
import type { World } from '../server/world'

/** By type: the limit that a step raises, by how much, and its price a day. */
const options = {
  plan_multi_dom: { limit: 'sites', name: 'Сайты', unit: 'шт.', adoption: 17, step: 1, price: 1.6 },
  plan_quota: { limit: 'quota', name: 'Место на диске', unit: 'МБ', adoption: 18, step: 1_000, price: 0.9 },
} as const
type OptionType = keyof typeof options

const stepsOf = (change: unknown) =>
  Object.entries((change as PlanOptionsChange | undefined)?.fast_options ?? {}).flatMap(([type, steps]) => {
    const option = options[type as OptionType]
    return option ? [{ option, steps: Number(steps[option.adoption]) || 0 }] : []
  })
const priceOf = (change: unknown) => stepsOf(change).reduce((sum, { option, steps }) => sum + option.price * steps, 0)

const planOptions = (world: World) =>
  Object.fromEntries(
    Object.entries(options).map(([type, { limit, name, unit, adoption, step }]) => [
      type,
      {
        type,
        name,
        unit,
        total_value: customer(world).plan[limit] ?? undefined,
        count: 1,
        step,
        fast_add_adoption_id: adoption,
      },
    ]),
  )

export default implement(LegacyServicesClient, {
  getCurrentInfo: (_, world) => ({
    availablePlans: [{ id: 42, name: customer(world).plan.name, is_current_plan: true, options: planOptions(world) }],
  }),
  calculatePlanOptions({ options: change }, world) {
    const day = customer(world).dailyRate + priceOf(change)
    const rates = { total_rate_day: day, total_rate_month: day * 30, total_rate_year: day * 365 }
    return { options: planOptions(world), to_charge: priceOf(change), discount_rates: [rates, rates, rates] }
  },
  commitPlan({ options: change }, world) {
    const own = customer(world)
    const price = priceOf(change)
    const { balance, promised } = money(world)
    if (price > balance + promised) return { error_code: CommitPlanErrorCode.INSUFFICIENT_FUNDS }
    for (const { option, steps } of stepsOf(change))
      own.plan[option.limit] = (own.plan[option.limit] ?? 0) + steps * option.step
    own.dailyRate += price
    money(world).balance -= price
    return {}
  },
})
