import type { InstanceStore, ServicePlan } from './createInstance'

interface PlanCard extends ServicePlan {
  isCurrent: boolean
  isArchived?: boolean
}

/** The plans on offer, and before them the instance's own where that is no longer among them. */
export function planCards(store: InstanceStore, isDedicatedServer: boolean): PlanCard[] {
  const offered = isDedicatedServer ? [store.planForServer] : store.planList
  const cards = offered.map((plan) => ({ ...plan, isCurrent: plan.name === store.planName && !store.optionIsArchived }))
  if (!store.isCreated || cards.some(({ isCurrent }) => isCurrent)) return cards
  const own = { name: store.planName, cost: store.optionRate, memory_limit: store.memoryLimit }
  return [{ ...own, isCurrent: true, isArchived: store.optionIsArchived }, ...cards]
}
