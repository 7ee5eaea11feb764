import type { Observable } from 'rxjs'
import type { RequestFunction, RequestOptions } from '@/service-definitions/request'
import { requestDefaults, userAgent } from './apiConfig'
import { platform } from '../native/native'
import { ObservableHttpClient } from './streams'
import { createRequestTransport } from './transport'

interface ServiceClientClass<Service> {
  new (request: RequestFunction): Service
  readonly isLegacy?: boolean
}
type DirectCall = RequestOptions & { method?: string; body?: unknown }

/** `createServiceClient(FtpServiceHttpClient).createAccount(…)`, or one call of a bare address; another host gets nothing of the session. */
export function createServiceClient<Service extends object>(service: ServiceClientClass<Service>): Service
export function createServiceClient<Reply = unknown>(url: string, options?: DirectCall): Promise<Reply>
export function createServiceClient(target: ServiceClientClass<object> | string, options: DirectCall = {}) {
  if (typeof target !== 'string')
    return new target(createRequestTransport({ isLegacyService: Boolean(target.isLegacy) }))
  const { body, ...others } = options
  return createRequestTransport()(target, body, others)
}

/** The same methods, answering with streams; a stream is cancelled by leaving it. */
type StreamsOf<Service> = {
  [M in keyof Service]: Service[M] extends (message?: infer Message, options?: RequestOptions) => Promise<infer Reply>
    ? (message?: Message, options?: Omit<RequestOptions, 'signal'>) => Observable<Reply>
    : never
}

const instances = new Map<object, unknown>()

const streams = new ObservableHttpClient({
  async defaultConfig() {
    const defaults = await requestDefaults(false, { refuseErrorCodes: false })
    return { ...defaults, headers: { ...defaults.headers, 'User-Agent': platform() === 'ios' ? userAgent : undefined } }
  },
})

const requestStream = (url: string, data: unknown, options: RequestOptions & { method?: string } = {}) => {
  const { method = 'GET', headers, timeout, credentials, keepalive, responseType, pathTemplate, share, retry } = options
  const own = { headers, timeout, credentials, keepalive, responseType, pathTemplate }
  const given = Object.fromEntries(Object.entries(own).filter(([, value]) => value !== undefined))
  return streams.request({ ...given, method, url, data, share, retry: Boolean(retry) })
}

/** For stores that work with streams: one client of each class for the whole page. It caches nothing. */
export const HttpClientRegistry = {
  getClient<Service extends object>(service: ServiceClientClass<Service>) {
    if (!instances.has(service)) instances.set(service, new service(requestStream as never))
    return instances.get(service) as StreamsOf<Service>
  },
}
