/** What the answers about storages and CDN resources share. */
import type { Service } from '@/service-definitions/cloud.v1'
import type { Call } from '../../server/implement'
import type { World } from '../../server/world'
import { isBlocked } from '../account'
import { findService } from '../services'
import { seriesOf, timesOf } from '../statistics'

export const isDisabled = (world: World, { status, manage_enabled }: Service) =>
  isBlocked(world) || status !== 'RUNNING' || !manage_enabled

/** Gives a service's series by name. A week is measured once a day. The services "no-stats…" and "uneven…" show faults. */
export function measured({ service_id, period }: { service_id: string; period: string }, world: World, call: Call) {
  const service = findService(world, service_id)
  if (!service || service.slug.startsWith('no-stats')) return call.fail(404)
  const times = period === 'WEEK' ? timesOf('MONTH').slice(-8) : timesOf(period)
  const createdAt = Date.parse(service.created_at ?? '')
  return (name: string, low: number, high: number) => {
    const { date, value } = seriesOf(times, service.slug + name, low, high)
    const sinceCreation = value.map((amount, index) => (times[index]! < createdAt ? 0 : Math.round(amount)))
    return { date, value: sinceCreation.slice(service.slug.startsWith('uneven') ? 1 : 0) }
  }
}
