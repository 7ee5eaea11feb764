/** The life of an instance, alike for all four services. */
import type {
  InstanceChange,
  InstanceErrorCode,
  InstanceKind,
  ServiceInstance,
} from '@/service-definitions/microserviceProtected.v1'
import { startJob } from '../server/jobs'
import { worldState, type World } from '../server/world'
import { addonPlans, addons, payAddon, pricedFor } from './addons'
import { customer, money } from './customer'
import { statisticPoints } from './statisticPoints'

const changeMs = 6_000
const refuse = (code: InstanceErrorCode) => ({ error: { code } })
export const hasAddons = (world: World) => !['free', 'cloud'].includes(customer(world).plan.group)

/** To show the way through the payment, `demo` gets its first largest plan only after a top-up. */
const firstAttempt = worldState((world) => ({ balance: money(world).balance, isPaid: world.kind !== 'demo' }))
/**
 * The balance is compared with the one at the previous attempt, not with the first. If 112480.5
 * was refused and 4 was then spent, the next attempt is refused too and lowers the mark to
 * 112476.5; any rise above that counts as a top-up. Once `isPaid` is true it stays so.
 */
function hasToppedUp(world: World) {
  const attempt = firstAttempt(world)
  attempt.isPaid ||= money(world).balance > attempt.balance
  attempt.balance = money(world).balance
  return attempt.isPaid
}

export function addonHandlers<Kind extends InstanceKind>(kind: Kind, removed?: (world: World) => void) {
  const holding = (world: World) => ({ [kind]: addons(world)[kind] }) as Partial<Record<Kind, ServiceInstance>>

  // Works as a lock: a pending instance, one in the middle of a change and a missing one all give
  // undefined, which callers answer with CONTAINER_BUSY. Without it two jobs could overlap and the
  // later one would overwrite the other's result.
  function restingInstance(world: World) {
    const own = addons(world)[kind]
    return own?.status === 'RUNNING' && !own.need_reload && !own.need_recreate && !own.need_delete ? own : undefined
  }

  /** Shows the first state for a while, then the second; none is the end of the instance. */
  function pass(world: World, during: ServiceInstance, after?: ServiceInstance): InstanceChange<Kind> {
    // The first state is stored before the job starts, so the answer below already shows it.
    // `after` was fixed by the caller and replaces whatever is stored when the job ends.
    addons(world)[kind] = during
    startJob(world, changeMs, () => {
      addons(world)[kind] = after
      if (!after) removed?.(world)
    })
    return { success: holding(world) }
  }

  // Returns the priced plan on success and an error code as a string otherwise; callers tell them
  // apart with `typeof`. The money is taken in the last step, after every other check. A change of
  // plan costs the full first day of the new one, with nothing credited for the old.
  function buy(world: World, rate: string) {
    const listed = addonPlans[kind].find((offered) => offered.rate === rate)
    if (!listed) return 'INVALID_RATE'
    const plan = pricedFor(world, listed)
    // `listed` is compared rather than `plan`, because `pricedFor` may return a copy that is not
    // identical to the catalogue's entry. `hasToppedUp` comes last since calling it moves the
    // remembered balance.
    if (plan.option_rate && listed === addonPlans[kind].at(-1) && !hasToppedUp(world)) return 'MONEY_NOT_ENOUGH'
    return payAddon(world, plan.option_rate) ? plan : 'MONEY_NOT_ENOUGH'
  }

  return {
    get: (_: unknown, world: World) => ({ available: hasAddons(world), ...holding(world) }),
    getCpuStatistic: () => statisticPoints(60, 60, 12),
    getMemoryStatistic: (_: unknown, world: World) =>
      statisticPoints(60, 60, Number(addons(world)[kind]?.memory_limit ?? 0) * 0.7),
    create({ rate, admin_password }: { rate: string; admin_password?: string }, world: World) {
      if (!hasAddons(world)) return refuse('SERVICE_UNAVAILABLE')
      if (addons(world)[kind]) return refuse('ALREADY_EXISTS')
      if (kind === 'tarantool' && !/^[a-z\d!@#%&?*]{6,15}$/i.test(admin_password ?? ''))
        return refuse('INVALID_PASSWORD')
      // Buying comes after the refusals above, because it charges the account and nothing here
      // gives money back.
      const plan = buy(world, rate)
      if (typeof plan === 'string') return refuse(plan)
      return pass(world, { ...plan, admin_password, status: 'PENDING' }, { ...plan, admin_password, status: 'RUNNING' })
    },
    updateRate({ rate }: { rate: string }, world: World) {
      const own = restingInstance(world)
      // A busy instance yields the code without calling `buy`, so nothing is charged for it.
      const plan = own ? buy(world, rate) : 'CONTAINER_BUSY'
      if (typeof plan === 'string') return refuse(plan)
      // The plan is spread over the instance, so rate, price and memory change while the admin
      // password survives.
      return pass(world, { ...own, ...plan, need_recreate: true }, { ...own, ...plan })
    },
    restart(_: unknown, world: World) {
      const own = restingInstance(world)
      return own ? pass(world, { ...own, need_reload: true }, own) : refuse('CONTAINER_BUSY')
    },
    delete(_: unknown, world: World) {
      const own = restingInstance(world)
      if (!own) return refuse('CONTAINER_BUSY')
      // Without a third argument `pass` clears the instance at the end and calls `removed`.
      return pass(world, { ...own, need_delete: true })
    },
  }
}
