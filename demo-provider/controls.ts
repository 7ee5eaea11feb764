/**
 * What a test may ask of the provider, as JSON posted to `/__demo/<control>`, from this machine only.
 * Everything is bound to a login, so that tests running side by side never meet.
 */
import { openSockets, sendEvent } from './live'
import { revokeTokensOf } from './sessions'
import { resetWorld } from './world'

interface Rule {
  login: string
  /** A method's name, or the end of it: "createAccount", "main.get_customer". */
  method: string
  times: number
  delay?: number
  /** HTTP status instead of an answer; 0 cuts the connection. */
  status?: number
  /** The reply instead of the method's own; `{"code": "X"}` becomes `{"error": {"code": "X"}}`. */
  code?: string
  body?: unknown
}
export interface SeenRequest {
  login: string
  method: string
  url: string
  headers: Record<string, unknown>
  body: unknown
  at: number
}

const rules: Rule[] = []
const refreshes = new Map<string, number>()
const seen: SeenRequest[] = []

export const remember = (request: SeenRequest) => {
  seen.push(request)
  if (seen.length > 20_000) seen.splice(0, 10_000)
}

/** The rule that the next call of a method must follow, if any. */
export function ruleFor(login: string, method: string) {
  const index = rules.findIndex((rule) => rule.login === login && method.endsWith(rule.method))
  const rule = rules[index]
  if (rule && --rule.times <= 0) rules.splice(index, 1)
  return rule
}

/** Whether this reply shall ask for a fresh session token. */
export function wantsRefresh(login: string) {
  const left = refreshes.get(login) ?? 0
  if (left > 0) refreshes.set(login, left - 1)
  return left > 0
}

type Control = (body: Record<string, never> & { login: string }) => unknown

export const controls: Record<string, Control> = {
  /** The account as new; nobody stays signed in. */
  reset({ login }) {
    resetWorld(login)
    revokeTokensOf(login)
    refreshes.delete(login)
    for (let i = rules.length - 1; i >= 0; i--) if (rules[i]!.login === login) rules.splice(i, 1)
    for (let i = seen.length - 1; i >= 0; i--) if (seen[i]!.login === login) seen.splice(i, 1)
  },
  /** {login, method, times?, delay?, status?, code?, body?}: how the next calls of a method go. */
  rule: (rule) => void rules.push({ ...(rule as unknown as Rule), times: rule.times ?? 1 }),
  /** {login, times?}: the next replies ask for a token refresh. */
  refresh: ({ login, times }) => void refreshes.set(login, times ?? 1),
  /** {login, name, payload?}: a live event. */
  event: ({ login, name, payload }) => void sendEvent({ login }, name, payload),
  /** {login, method?}: what the provider was asked, oldest first. */
  requests: ({ login, method }) =>
    seen.filter((request) => request.login === login && (!method || request.method.endsWith(method))),
  /** {login}: its open sockets. */
  sockets: ({ login }) => openSockets(login),
}
