import type { RequestFunction, RequestOptions } from '@/service-definitions/request'
import { dayMs } from '../constants'
import { AjaxJClientRequestError, CommonRequestError } from '../errors/errors'
import { apiOrigin, getApiClientConfig, isProviderAddress, legacyOrigin, type RequestDefaults } from './apiSettings'
import { cachePrefix } from './cacheBackends'
import { digest } from './digest'
import { limitTime, mergeHeaders, readPatience, send, toRequestError, type HttpCall } from './http'
import {
  clearApiCache,
  clearingCount,
  dropReply,
  keepReply,
  onClearing,
  readMemory,
  readStorage,
} from './responseCache'

/** A request on its way, and how many callers wait for it. */
interface Flight {
  data: Promise<unknown>
  callers: number
  isShared: boolean
  cancel(): void
}

const flights = new Map<string, Flight>()
// Nobody joins a request that left before a change.
onClearing(() => flights.clear())

/** Cache key → number of the call whose reply was kept last: the reply of an earlier call must not replace it. */
const keptCalls = new Map<string, number>()
let callCount = 0

/** The request function behind every service client. */
export function createRequestTransport({ isLegacyService = false } = {}): RequestFunction {
  return async (url, body, options = {}) => {
    const address = new URL(url, options.baseURL ?? (isLegacyService ? legacyOrigin() : apiOrigin())).href
    const defaults = isProviderAddress(address) ? await providerDefaults(isLegacyService) : {}
    const method = (options.method ?? 'GET').toUpperCase()
    const isGet = method === 'GET'
    const cacheable = options.clientCacheable ?? options.cacheable ?? isGet
    // A change that fails on its way may have happened all the same. Sent again, a PUT or DELETE does no more than once; a POST
    // could pay twice.
    const isIdempotent = ['PUT', 'DELETE'].includes(method)
    const { retry = isGet || cacheable ? 3 : isIdempotent ? 2 : 0, share = !options.onResponse } = options
    const isRead = isGet || cacheable || options.reads
    const isFile = options.responseType && options.responseType !== 'json'
    const { timeout = isRead && !isFile && readPatience } = options

    const call: HttpCall = {
      ...options,
      method,
      url: address,
      headers: mergeHeaders(defaults.headers, options.headers),
      body: isGet ? undefined : body,
      retries: Number(retry),
      credentials: options.credentials ?? defaults.credentials,
      session: defaults.session,
      isChange: !isRead,
    }
    const onResponse: RequestOptions['onResponse'] = (reply) => {
      options.onHeaders?.(reply.response.headers)
      return (options.onResponse ?? defaults.onResponse)?.(reply)
    }
    async function ask(signal?: AbortSignal) {
      // Each caller has its own time limit: one that joins a running request may wait longer than the one that sent it.
      const limit = limitTime({ signal, timeout })
      const limited = { ...call, signal: limit.signal, timeout: undefined }
      return request(limited, isGet && share, onResponse).finally(limit.release)
    }

    const key =
      cacheable && cachePrefix + (options.key ?? url) + digest([options.key ?? identify(url, call), call.session])
    const known = key && (await recall(key, options))
    if (options.signal?.aborted) throw cancelled(call)
    if (known) {
      if (options.backgroundInvalidateCache ?? isGet) void dropIfOutdated(key, known.data, ask(), options)
      return known.data
    }

    let clearings = clearingCount()
    const own = ++callCount
    const clears = options.invalidateCache ?? !isRead
    const data = await ask(options.signal).catch((error: unknown) => {
      // Perhaps only the reply was lost: a look-up after it must not join a read that began before the change.
      if (clears) flights.clear()
      throw isLegacyService && isPanelRefusal(error)
        ? new AjaxJClientRequestError({ body: error.data, headers: error.headers })
        : error
    })
    if (clears) {
      if (clearings === clearingCount()) clearings++ // its own clearing does not make this reply outdated
      await clearApiCache()
    }
    if (key && clearings === clearingCount() && own > (keptCalls.get(key) ?? 0) && isStorable(data)) {
      keptCalls.set(key, own)
      keepReply(key, data, options.extraCacheKey)
    }
    return data
  }
}

/** The older panel's reason counts beside a status, too, but for 401, 403 and 404, which have a meaning of their own. */
const isPanelRefusal = (error: unknown): error is CommonRequestError =>
  error instanceof CommonRequestError &&
  error.status! < 500 &&
  error.status !== 404 &&
  'error_code' in Object(error.data)

async function providerDefaults(isLegacy: boolean): Promise<RequestDefaults> {
  const { defaultRequestConfig = {} } = getApiClientConfig()
  return typeof defaultRequestConfig === 'function' ? defaultRequestConfig(isLegacy) : defaultRequestConfig
}

const identify = (url: string, { method, headers, body }: HttpCall) => [url, body, method, headers.get('authorization')]

/** A kept reply that may answer the call. */
async function recall(key: string, options: RequestOptions) {
  const config = getApiClientConfig()
  if (options.disableCache || config.disableGlobalCache) return undefined
  const own = typeof options.clientCacheable === 'object' ? options.clientCacheable : {}
  const memoryTtl = own.memoryCacheTtl ?? config.clientMemoryCacheTtl ?? config.memoryCacheTtl ?? 30_000
  const storageTtl = own.storageCacheTtl ?? config.storageCacheTtl ?? dayMs
  const remembered = options.disableMemoryCache ? undefined : readMemory(key, memoryTtl)
  return remembered ?? (options.disableStorageCache ? undefined : await readStorage(key, storageTtl))
}

/** The caller has its answer; when the server gives another one by now, the next call asks anew. */
async function dropIfOutdated(key: string, known: unknown, asked: Promise<unknown>, options: RequestOptions) {
  const text = JSON.stringify(known) // at once: the caller may change its copy
  const fresh = await asked.catch(() => known)
  if (JSON.stringify(fresh || {}) !== text) dropReply(key, !options.disableStorageCache)
}

/** A refusal may be gone at the next call, and a file can't be kept as text. */
const isStorable = (data: unknown) =>
  !(data instanceof Blob || data instanceof ArrayBuffer) && (data as { error?: unknown } | undefined)?.error == null

async function request(call: HttpCall, share: boolean, onResponse: RequestOptions['onResponse']): Promise<unknown> {
  const key = digest([call.url, call.method, Object.fromEntries(call.headers), call.responseType])
  // A caller that doesn't share takes the running request to be outdated. Later callers don't join that one either.
  if (!share) flights.delete(key)
  const running = flights.get(key)
  if (running) {
    const data = await join(running, call)
    if (data) return data
  }
  const controller = new AbortController()
  const forget = () => {
    if (flights.get(key) === flight) flights.delete(key)
  }
  const flight: Flight = {
    callers: 0,
    isShared: false,
    data: (async () => {
      const reply = await send({ ...call, signal: controller.signal })
      await onResponse?.(reply)
      return reply.data
    })().finally(forget),
    cancel() {
      forget()
      controller.abort()
    },
  }
  if (share) flights.set(key, flight)
  return join(flight, call)
}

/** One caller's signal takes only that caller away; the request is cancelled when the last one has left. */
function join(flight: Flight, call: HttpCall) {
  const { signal } = call
  if (flight.callers++) flight.isShared = true
  return new Promise((resolve, reject) => {
    const leave = () => {
      reject(cancelled(call))
      if (--flight.callers === 0) flight.cancel()
    }
    signal?.addEventListener('abort', leave, { once: true })
    flight.data
      // Each of several callers may change what it got.
      .then((data) => resolve(flight.isShared ? structuredClone(data) : data), reject)
      .finally(() => signal?.removeEventListener('abort', leave))
  })
}

/** A signal may carry any reason; to the panel it is a cancellation or a time-out. */
function cancelled(call: HttpCall) {
  const reason = call.signal?.reason as Error | undefined
  const isLate = reason?.name === 'TimeoutError'
  return toRequestError(isLate ? reason : new DOMException('Cancelled', 'AbortError'), call)
}
