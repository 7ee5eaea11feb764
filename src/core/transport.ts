import type { RequestFunction, RequestOptions } from '@/service-definitions/request'
import { apiOrigin, getApiClientConfig, legacyOrigin } from './apiSettings'
import { cachePrefix } from './cacheBackends'
import { digest } from './digest'
import { mergeHeaders, send, toRequestError, type HttpCall } from './http'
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

/** The request function behind every service client. */
export function createRequestTransport({ isLegacyService = false } = {}): RequestFunction {
  return async (url, body, options = {}) => {
    const config = getApiClientConfig()
    const method = (options.method ?? 'GET').toUpperCase()
    const isGet = method === 'GET'
    const cacheable = options.clientCacheable ?? options.cacheable ?? isGet
    const defaults =
      typeof config.defaultRequestConfig === 'function'
        ? await config.defaultRequestConfig(isLegacyService)
        : (config.defaultRequestConfig ?? {})
    const headers = mergeHeaders(defaults.headers, options.headers)
    const { signal, share = !options.onResponse, retry = isGet || cacheable ? 3 : 0 } = options
    const call: HttpCall = {
      method,
      url: new URL(url, options.baseURL ?? (isLegacyService ? legacyOrigin() : apiOrigin())).href,
      headers,
      body: isGet ? undefined : body,
      retries: retry || 0,
      retryDelay: options.retryDelay,
      timeout: options.timeout,
      credentials: options.credentials ?? defaults.credentials,
      responseType: options.responseType,
      session: defaults.session,
    }
    const onResponse = options.onResponse ?? defaults.onResponse

    const ask = (ownSignal?: AbortSignal) => request(call, onResponse, isGet && share, ownSignal)

    const key = cacheable && cacheKey(url, body, method, headers, options.key, defaults.session)
    if (key && !options.disableCache && !config.disableGlobalCache) {
      const own = typeof cacheable === 'object' ? cacheable : {}
      const memoryTtl = own.memoryCacheTtl ?? config.clientMemoryCacheTtl ?? config.memoryCacheTtl ?? 30_000
      const storageTtl = own.storageCacheTtl ?? config.storageCacheTtl ?? 86_400_000
      const known =
        (!options.disableMemoryCache && readMemory(key, memoryTtl)) ||
        (!options.disableStorageCache && (await readStorage(key, storageTtl)))
      if (known) {
        if (options.backgroundInvalidateCache ?? isGet) {
          const text = JSON.stringify(known.data)
          const compare = (fresh: unknown) => {
            if (JSON.stringify(fresh || {}) !== text) dropReply(key, !options.disableStorageCache)
          }
          ask().then(compare, () => {})
        }
        return known.data
      }
    }

    let asked = clearingCount()
    const data = await ask(signal)
    if (options.invalidateCache ?? !isGet) {
      const isCurrent = asked === clearingCount()
      await clearApiCache()
      if (isCurrent) asked++
    }
    if (key && asked === clearingCount() && isStorable(data)) keepReply(key, data, options.extraCacheKey)
    return data
  }
}

const cacheKey = (
  url: string,
  body: unknown,
  method: string,
  headers: Headers,
  key: string | undefined,
  session: string | undefined,
) =>
  cachePrefix +
  (key === undefined
    ? url + digest([cachePrefix + url, body, method, headers.get('authorization'), session])
    : key + (session ?? ''))

/** Refusals are asked for anew, and files have no text. */
const isStorable = (data: unknown) =>
  !(data instanceof Blob || data instanceof ArrayBuffer) && (data as { error?: unknown } | undefined)?.error == null

async function request(
  call: HttpCall,
  onResponse: RequestOptions['onResponse'],
  isShared: boolean,
  signal?: AbortSignal,
): Promise<unknown> {
  if (signal?.aborted) throw cancelled(signal, call)
  const key = isShared && digest([call.url, call.method, Object.fromEntries(call.headers), call.responseType])
  const running = key && flights.get(key)
  if (running) {
    const data = await join(running, call, signal)
    if (data) return data
  }
  const controller = new AbortController()
  const forget = () => {
    if (key && flights.get(key) === flight) flights.delete(key)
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
  if (key) flights.set(key, flight)
  return join(flight, call, signal)
}

/** One caller's signal takes only that caller away; the request is cancelled when the last one has left. */
function join(flight: Flight, call: HttpCall, signal?: AbortSignal) {
  if (flight.callers++) flight.isShared = true
  return new Promise((resolve, reject) => {
    const leave = () => {
      reject(cancelled(signal!, call))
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
function cancelled({ reason }: AbortSignal, call: HttpCall) {
  const isLate = (reason as Error | undefined)?.name === 'TimeoutError'
  return toRequestError(isLate ? reason : new DOMException('Cancelled', 'AbortError'), call)
}
