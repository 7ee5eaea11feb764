/** The one place that talks to the network: both request clients send through it and fail with the same errors. */
import type { RequestOptions } from '@/service-definitions/request'
import {
  CommonRequestError,
  ForbiddenRequestError,
  NetworkRequestError,
  RequestError,
  UnauthorizedRequestError,
} from '../errors/errors'
import { ports } from '../ports'
import { isProviderAddress } from './apiSettings'
import { readServerClock } from './serverClock'

export interface HttpCall extends Pick<
  RequestOptions,
  'signal' | 'timeout' | 'credentials' | 'keepalive' | 'responseType' | 'refusesEmpty' | 'pathTemplate'
> {
  method: string
  url: string
  headers: Headers
  body?: unknown
  /** Attempts after the first one. */
  retries?: number
  retryDelay?: number
  /** Digest of the session token, for the errors. */
  session?: string
  /** It may do something: without a reply nobody knows whether it has. */
  isChange?: boolean
}

export interface HttpReply {
  response: Response
  data: unknown
}

export const headersOf = (response: Response) => Object.fromEntries(response.headers)

/** The later headers win, whatever the case of their names; an absent or null one removes the earlier. */
export function mergeHeaders(...sets: (RequestOptions['headers'] | undefined)[]) {
  const merged = new Headers()
  for (const set of sets)
    for (const [name, value] of Object.entries(set ?? {}))
      if (value == null) merged.delete(name)
      else merged.set(name, value)
  return merged
}

/**
 * Fails as called off when the customer has signed out or switched the account meanwhile: the answer would be shown to the
 * next one, and what follows it would be done to his account.
 */
export async function send(call: HttpCall): Promise<HttpReply> {
  const { signal, release } = limitTime(call)
  const change = call.isChange ? (globalThis.navigator?.onLine === false ? 'unsent' : 'unanswered') : undefined
  let hasLeft = false
  const stopListening = ports.onCustomerLeft(() => (hasLeft = true))
  try {
    const reply = await exchange(call, signal)
    if (!hasLeft) return reply
  } catch (error) {
    if (!hasLeft) throw toRequestError(error, call, change)
  } finally {
    stopListening()
    release()
  }
  throw toRequestError(new DOMException('The customer has left', 'AbortError'), call)
}

async function exchange(call: HttpCall, signal: AbortSignal): Promise<HttpReply> {
  const { method, url, credentials, keepalive } = call
  const headers = new Headers(call.headers)
  const body = encodeBody(call.body, headers)
  const { response, data } = await fetchAgain(
    // The browser would keep passwords and keys on the disk, also after the customer has signed out.
    () => new Request(url, { method, headers, body, credentials, keepalive, signal, cache: 'no-store' }),
    call,
  )
  if (response.ok) return { response, data }
  throw new Refusal(response, data)
}

/** An answer with a status of 300 or more. */
class Refusal {
  /** A gateway answers so for a service that hasn't; those above 510 are Cloudflare's. */
  static readonly ofGateways = [502, 503, 504, 520, 522, 524]

  constructor(
    readonly response: Response,
    readonly data: unknown,
  ) {}
}

/** In ms. The quickest of the last replies tells how slow the line is; the others may have been slow to make. */
let lastDelays: number[] = []
export const lineDelay = () => (lastDelays.length ? Math.min(...lastDelays, readPatience / 2) : 0)
const noteDelay = (since: number) => (lastDelays = [Date.now() - since, ...lastDelays].slice(0, 5))

/**
 * Another attempt may help where the network failed, also amid the reply, or a gateway found nobody behind it. Each comes after
 * a pause: without one Safari freezes the tab.
 */
async function fetchAgain(create: () => Request, call: HttpCall) {
  const { url, retries = 0, retryDelay = 1000 } = call
  for (let left = retries; ; left--) {
    const sentAt = Date.now()
    try {
      const response = await fetch(create())
      noteDelay(sentAt)
      if (isProviderAddress(url)) readServerClock(response.headers)
      if (response.ok) return { response, data: await readBody(response, call) }
      if (!left || !Refusal.ofGateways.includes(response.status))
        return { response, data: await readBody(response, { url }).catch(() => undefined) }
    } catch (error) {
      if (!left || (error as Error).name !== 'TypeError') throw error
    }
    await new Promise((resolve) => setTimeout(resolve, retryDelay))
  }
}

/** How long a read waits where its call says nothing else. Nothing that changes, uploads or downloads is cut off. */
export const readPatience = 30_000

/** One signal for the caller's own and for the time limit: not every browser can join two. */
export function limitTime({ signal, timeout }: Pick<HttpCall, 'signal' | 'timeout'>) {
  const controller = new AbortController()
  const follow = () => controller.abort(signal?.reason)
  if (signal?.aborted) follow()
  signal?.addEventListener('abort', follow)
  // Counted in steps: a phone that has slept through the limit goes on with its request.
  let steps = 10
  const countDown = () => {
    if (--steps === 0) controller.abort(new DOMException('The server did not answer in time', 'TimeoutError'))
  }
  const timer = timeout ? setInterval(countDown, timeout / steps) : undefined
  return {
    signal: controller.signal,
    release() {
      clearInterval(timer)
      signal?.removeEventListener('abort', follow)
    },
  }
}

function encodeBody(body: unknown, headers: Headers): BodyInit | undefined {
  if (body == null) return undefined
  const isPlain =
    typeof body === 'object' && [Object.prototype, Array.prototype, null].includes(Object.getPrototypeOf(body))
  if (!isPlain) return body as BodyInit
  if (!headers.has('content-type')) headers.set('content-type', 'application/json')
  return JSON.stringify(body)
}

/**
 * JSON unless the call asks for something else, whatever the content type says: the older panel calls its JSON a page, and
 * a maintenance page comes with status 200 too.
 */
async function readBody(
  response: Response,
  { url, responseType: type, refusesEmpty }: Pick<HttpCall, 'url' | 'responseType' | 'refusesEmpty'>,
) {
  if (type && type !== 'json') return response[type]()
  const text = await response.text()
  if (refusesEmpty && /^\s*(\{\s*\})?\s*$/.test(text)) throw new SyntaxError('Nothing in the reply')
  if (!text.trim()) return undefined
  const reply: unknown = JSON.parse(text)
  if (!isOlderPanel(url)) dropNulls(reply)
  return reply
}

/**
 * What a service has nothing for may come as null, an empty list for one: as good as absent. Lists keep their gaps, and
 * `error_code` refuses even so. The older panel's nulls say something, such as a plan without a limit.
 */
function dropNulls(part: unknown) {
  if (typeof part !== 'object' || !part) return
  const fields = part as Record<string, unknown>
  for (const name in fields)
    if (fields[name] !== null) dropNulls(fields[name])
    else if (!Array.isArray(part) && name !== 'error_code') delete fields[name]
}

const isOlderPanel = (url: string) => /[?&]ajaxj\b/.test(url)

/** The older panel's method is part of what was asked; all other queries may hold what the customer typed. */
function pathOf(url: string) {
  const { pathname, searchParams } = new URL(url, globalThis.location?.href)
  return [pathname, isOlderPanel(url) && searchParams.get('method')].filter(Boolean).join(' ')
}

export function toRequestError(
  error: unknown,
  { url, pathTemplate, session }: HttpCall,
  change?: RequestError['change'],
): RequestError {
  const parts = { path: pathTemplate ?? pathOf(url), session }
  if (error instanceof Refusal) {
    const { status, statusText } = error.response
    const reply = { status, statusText, headers: headersOf(error.response), data: error.data }
    // These two end the session, which is not for another host to decide.
    if (status === 401 && isProviderAddress(url)) return new UnauthorizedRequestError({ ...parts, reply })
    if (status === 403 && isProviderAddress(url)) return new ForbiddenRequestError({ ...parts, reply })
    return new CommonRequestError({ ...parts, reply, change: Refusal.ofGateways.includes(status) ? change : undefined })
  }
  const { name, message } = error as Error
  if (name === 'AbortError') return new RequestError({ ...parts, message, cause: error })
  if (name === 'TimeoutError') return new CommonRequestError({ ...parts, message, statusCode: 504 })
  if (name === 'SyntaxError') return new CommonRequestError(parts) // its message quotes the reply
  return new NetworkRequestError({ ...parts, change, cause: error })
}
