/** The journal of what was done in the panel, newest first. */
import type { ActivityEntry } from '@/service-definitions/customerProtected.v1'
import { day, moscowTime } from '../server/dates'
import { worldState, type World } from '../server/world'
import { customer } from './customer'

/**
 * The repeat gives one unbroken value of 768 characters after `p=`, so the journal holds an entry
 * far longer than its neighbours.
 */
const longRecord = `v=DKIM1; k=rsa; p=${'MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8A'.repeat(24)}`

export const activity = worldState<ActivityEntry[]>((world) => {
  // The id also supplies the minute: 102 becomes 12:42 and 97 becomes 12:37. A seeded id has to
  // stay between 70 and 119, or the time is no longer valid.
  const entry = (id: number, daysAgo: number, page_key: string, type: string, vars = {}) => ({
    id,
    date: `${day(-daysAgo)} 12:${id - 60}:00`,
    ip: customer(world).clientIp,
    page_key,
    type,
    vars,
  })
  return [
    entry(102, 1, 'ftp', 'ftp_create', { login: `${world.login}_site` }),
    entry(101, 2, 'sites', 'site_create', { site: 'blog' }),
    entry(100, 5, 'mysql', 'mysql_create', { name: `${world.login}_shop` }),
    entry(99, 8, 'dns', 'dns_change', { domain: 'shop.ru', records: longRecord }),
    entry(98, 20, 'domains', 'domain_renew', { domain: 'shop.ru', period: 2 }),
    entry(97, 40, 'constructor', 'constructor_publish'), // the panel knows neither the section nor the kind
  ]
})

/**
 * The next id is the newest entry's plus one, so the first noted action gets 103. This relies on
 * the list being non-empty and on `unshift` keeping the newest at index 0.
 */
export function noteActivity(world: World, page_key: string, type: string, vars = {}) {
  const entries = activity(world)
  const id = Number(entries[0]!.id) + 1
  entries.unshift({ id, date: moscowTime(), ip: customer(world).clientIp, page_key, type, vars })
}
