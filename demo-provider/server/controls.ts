/**
 * What a test may ask of the provider, as JSON posted to `/__demo/<control>`, from this machine only.
 * Everything is bound to a login, so that tests running side by side never meet.
 */
import { randomUUID } from 'node:crypto'
import type { K8sServiceStatus } from '@/service-definitions/k8s.v1'
import { customer, mergeFacts, money, type CustomerFacts, type Money } from '../account/customer'
import { serviceStatus } from '../cloud/k8s/serviceStatus'
import { lapsedJobs, runningJobs } from './jobs'
import { openSockets, sendEvent } from './live'
import { issueToken, revokeTokensOf } from './sessions'
import { resetWorld, worldOf } from './world'

/** How the next calls of a method go. */
export interface Rule {
  /** Empty: calls of nobody in particular, such as the start of a passkey sign-in. */
  login: string
  /** A method's name with or without its service's: "createAccount", "main.get_customer". */
  method: string
  times?: number
  /** The answer is made at once and arrives so many ms later. */
  delay?: number
  /** The answer is made at once and arrives after the control `release`. */
  hold?: boolean
  /** The call does its work, and then the connection is cut; "content": the reply arrives with nothing in it. */
  lose?: boolean | 'content'
  /** HTTP status instead of an answer; 0 cuts the connection. */
  status?: number
  /** The reply instead of the method's own; `code: 'X'` is short for `body: { error: { code: 'X' } }`. */
  code?: string
  body?: unknown
}
interface SeenRequest {
  login: string
  method: string
  url: string
  headers: Record<string, unknown>
  body: unknown
  at: number
}

let rules: (Rule & { times: number })[] = []
let seen: SeenRequest[] = []
const refreshes = new Map<string, number>()

const maxSeen = 20_000
export const remember = (request: SeenRequest) => {
  seen.push(request)
  if (seen.length > maxSeen) seen = seen.slice(maxSeen / 2)
}

const isNamed = (method: string, name: string) => method === name || method.endsWith(`.${name}`)

const seenOf = ({ login, method }: { login: string; method?: string }): SeenRequest[] =>
  seen.filter((request) => request.login === login && (!method || isNamed(request.method, method)))

/** The rule that the next call of a method must follow, if any. */
export function ruleFor(login: string, method: string): Rule | undefined {
  const rule = rules.find((candidate) => candidate.login === login && isNamed(method, candidate.method))
  if (rule && --rule.times <= 0) rules = rules.filter((other) => other !== rule)
  return rule
}

const held = new Set<{ login: string; method: string; send(): void }>()

/** Ends when the test lets this reply go. */
export const released = (login: string, method: string) =>
  new Promise<void>((send) => held.add({ login, method, send }))

/** Whether this reply shall ask for a fresh session token. */
export function wantsRefresh(login: string) {
  const left = refreshes.get(login) ?? 0
  if (left > 0) refreshes.set(login, left - 1)
  return left > 0
}

let lastCopy = 1000

const known = (login: string) => {
  const world = worldOf(login)
  if (!world) throw new Error(`Unknown login: ${login}`)
  return world
}

/** The controls by name, with what each takes and gives. */
export const controls = {
  /** A number behind a login that this control has not given out before. */
  freshCopy: () => ({ copy: String(++lastCopy) }),
  /** The account as new; nobody stays signed in. */
  reset({ login }: { login: string }) {
    for (const job of runningJobs(known(login))) job.cancel()
    controls.release({ login })
    resetWorld(login)
    revokeTokensOf(login)
    refreshes.delete(login)
    rules = rules.filter((rule) => rule.login !== login)
    seen = seen.filter((request) => request.login !== login)
  },
  /** A session as after a sign-in; `employeeId`: opened by the provider's staff. */
  session({ login, employeeId }: { login: string; employeeId?: string }) {
    return { token: issueToken(known(login).login, { employeeId }), sessionId: randomUUID() }
  },
  /** Changes facts of the customer record, one level deep, and his money. */
  customer({ login, money: sums, ...facts }: { login: string; money?: Partial<Money> } & Omit<CustomerFacts, 'login'>) {
    const world = known(login)
    Object.assign(customer(world), mergeFacts(customer(world), facts))
    Object.assign(money(world), sums)
  },
  /** The Kubernetes service is down with this message; without one it runs again. */
  k8sStatus: ({ login, unavailable }: { login: string } & K8sServiceStatus) =>
    void (serviceStatus(known(login)).unavailable = unavailable),
  rule(rule: Rule) {
    rules.push({ ...rule, times: rule.times ?? 1 })
    return { earlierCalls: seenOf(rule).length }
  },
  /** Sends the replies that are held, of one method or of all, and holds no further ones. */
  release({ login, method }: { login: string; method?: string }) {
    const isMeant = (call: { login: string; method: string }) =>
      call.login === login && (!method || isNamed(call.method, method))
    for (const rule of rules.filter(isMeant)) rule.hold = false
    for (const reply of [...held].filter(isMeant)) {
      held.delete(reply)
      reply.send()
    }
  },
  /** Ends the jobs that are running now, and tells how many these were and how many have ever ended by themselves. */
  endJobs({ login }: { login: string }) {
    const jobs = runningJobs(known(login))
    for (const job of jobs) job.end()
    return { ended: jobs.length, lapsed: lapsedJobs(known(login)).count }
  },
  /** The next replies ask for a token refresh. */
  refresh: ({ login, times = 1 }: { login: string; times?: number }) => void refreshes.set(login, times),
  /** A live event. */
  event: ({ login, name, payload }: { login: string; name: string; payload?: unknown }) =>
    void sendEvent({ login }, name, payload),
  /** What the provider was asked, oldest first. */
  requests: seenOf,
  /** Open sockets and how many "login" messages each has sent. */
  sockets: ({ login }: { login: string }) => openSockets(login),
}
