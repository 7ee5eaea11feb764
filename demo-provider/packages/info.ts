import { InfoServiceHttpClient, type LoadSeries } from '@/service-definitions/info.legacy'
import { customer } from '../account/customer'
import { moscowTime } from '../server/dates'
import { implement } from '../server/implement'

const hour = 3_600_000

/** Busy by day, quiet at night, and the same shape for everybody at every look. */
function lastDay(peak: number): LoadSeries {
  const now = Math.floor(Date.now() / hour) * hour
  return Array.from({ length: 24 }, (_, index) => {
    const time = now - (23 - index) * hour
    const date = moscowTime(time)
    const hourOfDay = Number(date.slice(11, 13))
    const daylight = Math.sin(((hourOfDay - 5) / 24) * Math.PI) ** 2
    const ripple = 1 + 0.18 * Math.sin(hourOfDay * 2.3)
    return [date, Math.round(peak * (0.15 + 0.85 * daylight) * ripple * 100) / 100]
  })
}

export default implement(InfoServiceHttpClient, {
  getCpLast24: (_, world) => (customer(world).usage.sites ? lastDay(customer(world).plan.cp / 30) : []),
})
