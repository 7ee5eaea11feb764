/** The hosting plans on sale, and what an account has added to its own. */
import type { LegacyPlanOption, PlanOptionsChange } from '@/service-definitions/services.legacy'
import { kopecks } from '../cloud/account'
import { worldState, type World } from '../server/world'
import type { Job } from '../server/jobs'
import { customer } from './customer'

/** How replies write "unlimited". */
export const noLimit = 2 ** 31 - 1

/** By type: the limit that a step raises, by how much, how often, and a step's price a day. */
export const optionKinds = {
  plan_multi_dom: { limit: 'sites', name: 'Сайты', unit: 'шт.', adoption: 17, count: 1, most: 50, price: 1.6 },
  plan_cp: { limit: 'cp', name: 'Нагрузка', unit: 'CP', adoption: 19, count: 10, most: 20, price: 2.5 },
  plan_quota: { limit: 'quota', name: 'Место на диске', unit: 'МБ', adoption: 18, count: 1_000, most: 100, price: 0.9 },
  plan_mysql_cp: { limit: 'mysqlCp', name: 'Нагрузка MySQL', unit: 'CP', adoption: 20, count: 500, most: 0, price: 0 },
  mail_quota: {
    limit: 'mailQuota',
    name: 'Место для почты',
    unit: 'МБ',
    adoption: 21,
    count: 1_000,
    most: 40,
    price: 0.4,
  },
} as const
export type OptionType = keyof typeof optionKinds
/** The discount on a plan that is paid for whole years. */
export const yearDiscount = 0.2
export const unlimitedSites = { id: 31, type: 'site_unlimited', total_rate: 25 }

const plan = (
  id: number,
  name: string,
  group: 'hosting' | 'vip' | 'bitrix',
  rate: number,
  sites: number | null,
  cp: number,
  quota: number,
) => ({
  id,
  name: `Zorun ${name}`,
  group,
  /** Roubles a day. */
  rate,
  limits: { sites, cp, quota, mysqlCp: 2_000, mailQuota: 10_000 },
})
export const hostingPlans = [
  plan(40, 'Start', 'hosting', 12, 2, 65, 10_000),
  plan(41, 'Site', 'hosting', 24, 10, 85, 15_000),
  plan(42, 'Pro', 'hosting', 46.5, 25, 120, 25_000),
  plan(43, 'Agency', 'hosting', 90, null, 200, 60_000),
  plan(50, 'VIP 1', 'vip', 140, 50, 450, 80_000),
  plan(51, 'VIP 2', 'vip', 260, null, 900, 150_000),
  plan(60, 'Bitrix 1', 'bitrix', 75, 10, 250, 30_000),
  plan(61, 'Bitrix 2', 'bitrix', 150, 30, 500, 70_500),
]
export type HostingPlan = (typeof hostingPlans)[number]

export const ownPlan = (world: World) => hostingPlans.find(({ name }) => name === customer(world).plan.name)

/** A change of plan that waits for the night, and one that is under way. */
export const planSwitch = worldState<{ scheduled?: HostingPlan; job?: Job }>(({ kind }) => ({
  scheduled: kind === 'company' ? hostingPlans.find(({ group }) => group === 'bitrix') : undefined,
}))

/** The options of a plan after a change, and its price a day. What the account has added stays with its own plan. */
export function configure(world: World, target: HostingPlan, change: PlanOptionsChange = {}) {
  const limits = target === ownPlan(world) ? customer(world).plan : target.limits
  const options = Object.entries(optionKinds).map(([type, { limit, name, unit, adoption, count, most, price }]) => {
    const hasNoLimit = limits[limit] === null || (limit === 'sites' && Boolean(change.extra_options?.site_unlimited))
    const [included, present] = [target.limits[limit] ?? noLimit, hasNoLimit ? noLimit : limits[limit]!]
    const plan_value = Math.min(included, present)
    const steps = hasNoLimit ? 0 : Number(change.fast_options?.[type]?.[adoption]) || 0
    const added = present - plan_value + steps * count
    const option = {
      ...{ type, name, unit, count, step: 1, max_qty: most, fast_add_adoption_id: adoption },
      ...{ plan_value, cust_options_value: added, total_value: plan_value + added },
      bonus_value: limit === 'mailQuota' ? 500 : 0,
    } satisfies LegacyPlanOption
    return { ...option, rate: hasNoLimit && added ? unlimitedSites.total_rate : kopecks((added / count) * price) }
  })
  return { options, rate: kopecks(options.reduce((sum, { rate }) => sum + rate, target.rate)) }
}

/** What the account pays a day with this plan in the place of its own. */
export function dailyRateWith(world: World, target: HostingPlan, change?: PlanOptionsChange) {
  const own = ownPlan(world)
  const others = own ? customer(world).dailyRate - configure(world, own).rate : 0
  return kopecks(others + configure(world, target, change).rate)
}

export function applyPlan(world: World, target: HostingPlan, change?: PlanOptionsChange) {
  const own = customer(world)
  const { options } = configure(world, target, change)
  own.dailyRate = dailyRateWith(world, target, change)
  own.plan = { ...own.plan, name: target.name, group: target.group }
  for (const { type, total_value } of options)
    Object.assign(own.plan, { [optionKinds[type as OptionType].limit]: total_value >= noLimit ? null : total_value })
}
