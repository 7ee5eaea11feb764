/** Monitoring: the rule sets of a world and the alerts that have fired. */
import { randomUUID } from 'node:crypto'
import type { Alert, AlertHistoryEntry, AlertPolicy } from '@/service-definitions/vpsAlert.v1'
import { daysAgo } from '../server/dates'
import { worldState, type World } from '../server/world'
import { now, startsWithCloud } from './account'
import { servers } from './servers'
import { services } from './services'

/** Everything that can be watched: its id for monitoring, and its name. */
export const watchable = (world: World) => [
  ...servers(world).map(({ id, display_name }) => ({ vps_uuid: id, vps_name: display_name })),
  ...services(world).flatMap(({ monitorable_resources = [], display_name }) =>
    monitorable_resources.map((id) => ({ vps_uuid: id, vps_name: display_name })),
  ),
]
/**
 * Seeds refer to services by display name; if several share one, the first in the watchable list
 * is taken.
 */
const named = (world: World, name: string) => watchable(world).find(({ vps_name }) => vps_name === name)

/**
 * The name itself holds the condition: LA_1-GREATER-4.5-MIN_30 becomes metric LA_1, comparator
 * GREATER, threshold 4.5 and duration MIN_30. A hyphen inside a part would shift the rest. Weights
 * start at 1 in the order of the list.
 */
function rule(name: string, index: number): Alert {
  const [metric, comparator, threshold, duration] = name.split('-')
  const parts = { metric, comparator, duration } as Pick<Alert, 'metric' | 'comparator' | 'duration'>
  return { id: randomUUID(), name, ...parts, threshold: Number(threshold), sort_weight: index + 1 }
}
const serverRules = ['CPU-GREATER-80-MIN_5', 'MEMORY_UTILIZATION-GREATER-90-MIN_10', 'LA_1-GREATER-4.5-MIN_30']
const diskRule = 'DISK_SPACE_AVAILABLE-LESSER-2-MIN_5'

export const policies = worldState((world): AlertPolicy[] => {
  // A watched name that is not found adds no id, so the policy is still created, with fewer
  // services.
  const policy = (name: string, rules: string[], watched: string[]) => ({
    id: randomUUID(),
    name,
    alert: rules.map(rule),
    vps_uuid: watched.flatMap((service) => named(world, service)?.vps_uuid ?? []),
  })
  if (!startsWithCloud(world)) return []
  return [
    policy('Боевые серверы', serverRules, ['Crimson Heron', 'shop-api']),
    policy('База заказов', [diskRule], ['shop-orders']),
  ]
})

/** Newest first, and more than one page. */
const firedAlerts = worldState((world): AlertHistoryEntry[] => {
  // Age is in days. An alert that is over lasted 0.02 of a day, about 29 minutes; an active one
  // has no end date. A name that nothing bears gets a random id.
  const fired = (vps_name: string, alert_name: string, age: number, isActive = false) => ({
    vps_uuid: named(world, vps_name)?.vps_uuid ?? randomUUID(),
    vps_name,
    alert_name,
    active_time: { date_from: daysAgo(age), date_to: isActive ? undefined : daysAgo(age - 0.02) },
  })
  if (!startsWithCloud(world)) return []
  // The ages must rise down the list to keep it newest first: the generated ones run from 2 to 112
  // days, between 1.5 and 200.
  return [
    fired('Crimson Heron', serverRules[0], 0.01, true),
    fired('shop-orders', diskRule, 0.1, true),
    fired('removed-server', serverRules[1], 1.5),
    ...Array.from({ length: 56 }, (_, index) =>
      fired(index % 2 ? 'shop-api' : 'Crimson Heron', serverRules[index % 3], 2 + index * 2),
    ),
    fired('shop-api', serverRules[0], 200),
  ]
})

/** The alerts of what has been removed are over. */
export function alertHistory(world: World) {
  const watched = new Set<unknown>(watchable(world).map(({ vps_uuid }) => vps_uuid))
  // The end is written into the stored record and only where it is absent, so the first call after
  // a removal fixes the time and later calls keep it.
  for (const { vps_uuid, active_time } of firedAlerts(world))
    if (active_time && !watched.has(vps_uuid)) active_time.date_to ??= now()
  return firedAlerts(world)
}
