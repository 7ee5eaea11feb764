/** Monitoring: rule sets, the history of alerts, and whether they are sent by e-mail. */
import { randomUUID } from 'node:crypto'
import {
  AlertServiceHttpClient,
  NotificationsServiceHttpClient,
  PolicyServiceHttpClient,
  type AlertHistoryEntry,
  type AlertPolicy,
  type AlertScope,
  type PolicyDraft,
  type PolicyError,
} from '@/service-definitions/vpsAlert.v1'
import { removeFrom } from '../cloud/account'
import { alertHistory, policies, watchable } from '../cloud/alerts'
import { dayMs } from '../server/dates'
import { implement } from '../server/implement'
import { worldState, type World } from '../server/world'

/**
 * Mail is on to begin with. The object is itself the reply of getNotificationsStatus, so its
 * fields are seen by the client.
 */
const notifications = worldState(() => ({ email: true }))
const findPolicy = (world: World, id: string) => policies(world).find((policy) => policy.id === id)

/**
 * A scope is told apart by the key it has, and the first key found decides. What remains after
 * three tests must be by_activated_at.
 */
function isInScope({ vps_uuid = '', alert_name = '', active_time }: AlertHistoryEntry, scope: AlertScope) {
  // An alert without an end is still going on.
  if ('only_active' in scope) return !active_time?.date_to
  if ('by_vps_uuid' in scope) return scope.by_vps_uuid.uuid.includes(vps_uuid)
  // The hyphen ends the metric name: CPU matches CPU-1 but not CPU_LOAD-1.
  if ('by_metric' in scope) return scope.by_metric.metric.some((metric) => alert_name.startsWith(`${metric}-`))
  // `date_to` names a whole day.
  const { date_from, date_to } = scope.by_activated_at
  const time = Date.parse(active_time?.date_from ?? '')
  // The end is exclusive after one day is added: from the 1st to the 3rd takes all before the
  // start of the 4th. A date that can't be parsed gives NaN, which fails both comparisons.
  return time >= Date.parse(date_from) && time < Date.parse(date_to) + dayMs
}

/**
 * Gathers all errors instead of stopping at the first, so a form can mark every field at once. The
 * policy being edited is left out of the others, or it would clash with its own name and servers;
 * on creation nothing is left out.
 */
function errorsOf(world: World, { name, alert, vps_uuid }: PolicyDraft, edited?: AlertPolicy) {
  const errors: PolicyError[] = []
  const others = policies(world).filter((policy) => policy !== edited)
  if (!/^[^<>]{1,255}$/.test(name.trim()) || others.some((policy) => policy.name === name))
    errors.push({ name: 'name', code: 'INVALID_POLICY_NAME' })
  if (!alert.length) errors.push({ name: 'alert', code: 'EMPTY_POLICY' })
  // Ten rules pass, the eleventh brings the error.
  if (alert.length > 10) errors.push({ name: 'alert', code: 'MAX_ALERTS_COUNT' })
  for (const rule of alert) {
    // Utilization is a percentage and ends at 100; other metrics may go up to a million.
    const bound = rule.metric.endsWith('_UTILIZATION') ? 100 : 1_000_000
    // Written as a negated range so that NaN, which fails both comparisons, is refused as well.
    if (!(rule.threshold >= 0 && rule.threshold <= bound)) errors.push({ name: rule.name, code: 'OUT_OF_BOUNDS' })
    // Compares by identity with the first rule of that name. For the names a, b, a the third rule
    // is reported and the first is not.
    if (alert.find((other) => other.name === rule.name) !== rule)
      errors.push({ name: rule.name, code: 'CONDITIONS_ALREADY_EXIST' })
  }
  for (const id of vps_uuid) {
    // The error carries the server id as its name. A server may belong to one policy, so an id
    // found in another one is refused.
    if (!watchable(world).some((service) => service.vps_uuid === id)) errors.push({ name: id, code: 'VPS_NOT_FOUND' })
    else if (others.some((policy) => policy.vps_uuid?.includes(id)))
      errors.push({ name: id, code: 'VPS_ALREADY_HAVE_POLICY' })
  }
  return errors
}

/**
 * Picks three fields, so the id of an update draft is not copied. Rules get new ids on each save,
 * and an id remembered from before an update no longer fits.
 */
const stored = ({ name, alert, vps_uuid }: PolicyDraft) => ({
  name,
  vps_uuid,
  alert: alert.map((rule) => ({ ...rule, id: randomUUID() })),
})

/**
 * Returns a handler, so both switches share one body.
 */
const switchTo = (email: boolean) => (_: unknown, world: World) => {
  notifications(world).email = email
  return {}
}

export default [
  ...implement(AlertServiceHttpClient, {
    getAlertHistoryList({ page = 0, page_size, scope = [] }, world) {
      // An entry has to meet every scope; with no scope given, all entries pass.
      const found = alertHistory(world).filter((entry) => scope.every((part) => isInScope(entry, part)))
      // Pages count from 0: page 2 with a size of 20 takes entries 40 to 59. Without a size the
      // whole list is returned, and the count covers all matches either way.
      const alert_history = page_size ? found.slice(page * page_size, (page + 1) * page_size) : found
      return { alert_history, count: found.length }
    },
  }),
  ...implement(NotificationsServiceHttpClient, {
    getNotificationsStatus: (_, world) => notifications(world),
    enableNotifications: switchTo(true),
    disableNotifications: switchTo(false),
  }),
  ...implement(PolicyServiceHttpClient, {
    getPolicyList: (_, world) => ({ policy: policies(world) }),
    getPolicy: ({ id }, world, call) => ({ policy: findPolicy(world, id) ?? call.fail(404) }),
    createPolicy(draft, world) {
      const validation_errors = errorsOf(world, draft)
      if (validation_errors.length) return { error: { validation_errors } }
      const policy = { id: randomUUID(), ...stored(draft) }
      policies(world).push(policy)
      return { policy }
    },
    updatePolicy(draft, world, call) {
      const policy = findPolicy(world, draft.id) ?? call.fail(404)
      const validation_errors = errorsOf(world, draft, policy)
      if (validation_errors.length) return { error: { validation_errors } }
      // Changes the stored object in place, so the policy keeps its id and its position in the
      // list.
      Object.assign(policy, stored(draft))
      return {}
    },
    deletePolicy({ id }, world, call) {
      removeFrom(policies(world), findPolicy(world, id) ?? call.fail(404))
      return {}
    },
  }),
]
