/** The plans on sale, and the move of a free or cloud account to one of them. */
import {
  InfoServiceHttpClient,
  PlanServiceHttpClient,
  TierSwitchServiceHttpClient,
  type Plan,
} from '@/service-definitions/service.v1'
import { paid } from '../account/accountKinds'
import { customer } from '../account/customer'
import { announce } from '../account/hosting'
import { applyPlan, hostingPlans, noLimit, ownPlan, planSwitch, yearDiscount, type HostingPlan } from '../account/plans'
import { implement } from '../server/implement'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'

const switchMs = 15_000
const types = { hosting: 'VIRTUAL_HOSTING', vip: 'VIP_HOSTING', bitrix: 'BITRIX_HOSTING' } as const

/**
 * Prices are whole multiples of the daily rate: at a rate of 10 a month costs 300, and a year
 * costs twelve such months, 3600, less the share in yearDiscount. A plan without a limit of sites
 * reports noLimit, so the option always has a value.
 */
const offered = ({ id, name, group, rate, limits }: HostingPlan): Plan => ({
  id,
  name,
  type: types[group],
  rate: { base: String(rate) },
  price: { month: rate * 30, year: rate * 30 * 12 * (1 - yearDiscount) },
  plan_option: [
    { type: 'plan_multi_dom', value: limits.sites ?? noLimit },
    { type: 'plan_cp', value: limits.cp, unit: 'CP' },
    { type: 'plan_quota', value: limits.quota },
    { type: 'plan_ftp_login', value: noLimit },
  ],
})

const switchTypeOf = (world: World) =>
  ['cloud', 'parking'].includes(customer(world).plan.group) ? 'TO_HOSTING' : 'TO_PAID'

export default [
  ...implement(InfoServiceHttpClient, { getInfo: () => ({}), getTimeline: () => ({ period: [{ type: 'COMMON' }] }) }),

  ...implement(PlanServiceHttpClient, {
    getList: () => ({ plan: [{ id: 1, name: 'Zorun Free', type: 'FREE_HOSTING' }, ...hostingPlans.map(offered)] }),
  }),

  ...implement(TierSwitchServiceHttpClient, {
    // An account that already has a plan from ownPlan gets an empty list; the others get one
    // switch that names each hosting plan.
    getSwitches: (_, world) => ({
      switches: ownPlan(world)
        ? []
        : [{ switch_type: switchTypeOf(world), target_plan: hostingPlans.map(({ name }) => ({ plan_name: name })) }],
    }),
    // The refusals run before anything is written, so a refused switch leaves the world unchanged.
    // A running job is tested first, and an unknown plan name is caught before target is used.
    switch({ plan_name, to_paid }, world) {
      const target = hostingPlans.find(({ name }) => name === plan_name)
      const payer = to_paid?.person_data ?? to_paid?.org_data
      const needsPayer = switchTypeOf(world) === 'TO_PAID'
      if (planSwitch(world).job?.isRunning) return { error: { code: 'ALREADY_PROCESSING' } }
      if (ownPlan(world) || (needsPayer && !to_paid)) return { error: { code: 'INVALID_TARGET_TYPE' } }
      if (!target) return { error: { code: 'INVALID_TARGET_PLAN' } }
      // Only TO_PAID needs a payer, with both a name and an email. Person data wins over
      // organisation data when both are sent.
      if (needsPayer && !(payer?.full_name && payer.email)) return { error: { code: 'INVALID_CUSTOMER_DATA' } }

      // Free hosting stands on other servers; a cloud account has nothing to move.
      customer(world).isMoving = needsPayer
      // The plan, the payer's name and the cleared isMoving are written in the job's callback, so
      // until it runs the customer keeps the old plan and planSwitch reports a running job.
      planSwitch(world).job = startJob(world, switchMs, () => {
        const own = customer(world)
        applyPlan(world, target)
        Object.assign(own, { isMoving: false, isSshAvailable: true, closedServices: [] })
        // These four fields are read after applyPlan has run and are laid over the customer's
        // plan, whose other fields stay.
        const { ftp, mysql, files, mysqlQuota } = paid(world).plan
        Object.assign(own.plan, { ftp, mysql, files, mysqlQuota })
        if (payer) Object.assign(own, { fullName: payer.full_name, isOrganization: Boolean(to_paid?.org_data) })
        announce(world)
      })
      return { success: true }
    },
    getStatus: (_, world) => ({ is_processing: planSwitch(world).job?.isRunning ?? false }),
  }),
]
