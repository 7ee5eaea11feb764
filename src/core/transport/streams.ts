/** The older request client: its calls are lazy, cancellable streams of one value. */
import { finalize, Observable, retry, share, throwError, timer, type MonoTypeOperatorFunction } from 'rxjs'
import type { RequestOptions } from '@/service-definitions/request'
import { apiOrigin, isProviderAddress, type RequestDefaults } from './apiSettings'
import { NetworkRequestError } from '../errors/errors'
import { mergeHeaders, readPatience, send, type HttpReply } from './http'
import { clearingCount } from './responseCache'

interface RetryParameters {
  retryAttempts?: number
  /** In ms. */
  retryTimeout?: number
}

/** Sends again after a failure of the network, until `retryAttempts` attempts were made in all. */
export const retryOnNetworkError = <T>({
  retryAttempts = 3,
  retryTimeout = 1000,
}: RetryParameters = {}): MonoTypeOperatorFunction<T> =>
  retry({
    // `attempts` is 1 after the first failure: with the defaults, failures 1 and 2 each wait a
    // second and failure 3 is passed on. Any other error is passed on at once, unchanged.
    delay: (error: unknown, attempts) =>
      error instanceof NetworkRequestError && attempts < retryAttempts ? timer(retryTimeout) : throwError(() => error),
  })

export interface StreamOptions extends Pick<
  RequestOptions,
  'headers' | 'reads' | 'timeout' | 'credentials' | 'keepalive' | 'responseType' | 'pathTemplate'
> {
  retry?: boolean
  retryStrategyParams?: RetryParameters
  /** Joins a running request of the same method and address. */
  share?: boolean
}

interface StreamRequest extends StreamOptions {
  method: string
  url: string
  data?: unknown
}

interface Settings {
  /** Asked for each request to the provider; the request's own fields replace these as a whole. */
  defaultConfig?: () => Partial<StreamRequest & RequestDefaults> | Promise<Partial<StreamRequest & RequestDefaults>>
  responseHandler?: (reply: HttpReply) => unknown
  /** Raises the failure that the subscriber gets. */
  errorHandler?: (error: unknown) => never
}

/**
 * `request` sets up a stream without sending. Each subscription to its source then runs the
 * function in `#createStream`, which calls `#send` and turns its promise into one value or one
 * error.
 */
export class ObservableHttpClient {
  readonly #settings: Settings
  /**
   * Holds streams asked for with `share`, from the call of `request` until they end or the last
   * subscriber leaves.
   */
  readonly requests = new Map<string, Observable<unknown>>()

  constructor(settings: Settings = {}) {
    this.#settings = settings
  }

  request<Reply = unknown>(request: StreamRequest): Observable<Reply> {
    // A stream from before a change, or from another session, is not joined.
    const key = `${request.method}-${request.url}-${clearingCount()}`
    // Who joins gets the stream as the first caller set it up: its own headers, timeout and
    // retries play no part.
    const running = request.share && this.requests.get(key)
    if (running) return running as Observable<Reply>
    let stream = this.#createStream(request)
    // Beneath `share`, so that all who joined wait for one series of attempts.
    if (request.retry) stream = stream.pipe(retryOnNetworkError(request.retryStrategyParams))
    if (request.share) {
      // `finalize` stands before `share`, so it runs once for the common source; after it, the
      // first subscriber to leave would remove a stream that others still use.
      stream = stream.pipe(
        finalize(() => this.requests.delete(key)),
        share(),
      )
      this.requests.set(key, stream)
    }
    return stream as Observable<Reply>
  }

  /**
   * `retry` stands before the options, which may switch it off; `url` and `method` stand after
   * them and win.
   */
  get = <Reply = unknown>(url: string, options?: StreamOptions) =>
    this.request<Reply>({ retry: true, ...options, url, method: 'GET' })
  post = <Reply = unknown>(url: string, data?: unknown, options?: StreamOptions) =>
    this.request<Reply>({ ...options, url, data, method: 'POST' })
  put = <Reply = unknown>(url: string, data?: unknown, options?: StreamOptions) =>
    this.request<Reply>({ ...options, url, data, method: 'PUT' })
  patch = <Reply = unknown>(url: string, data?: unknown, options?: StreamOptions) =>
    this.request<Reply>({ ...options, url, data, method: 'PATCH' })
  delete = <Reply = unknown>(url: string, options?: StreamOptions) =>
    this.request<Reply>({ ...options, url, method: 'DELETE' })
  head = <Reply = unknown>(url: string, options?: StreamOptions) =>
    this.request<Reply>({ ...options, url, method: 'HEAD' })

  #createStream(request: StreamRequest) {
    return new Observable<unknown>((subscriber) => {
      // A new one for each subscription: a retry subscribes again, and an aborted signal can't be
      // used twice.
      const controller = new AbortController()
      this.#send(request, controller.signal).then(
        (value) => {
          subscriber.next(value)
          subscriber.complete()
        },
        (error: unknown) => {
          if (controller.signal.aborted) return // nobody listens any more
          try {
            // A handler that is set throws, and the catch below passes on what it threw; the next
            // line is for clients without one.
            this.#settings.errorHandler?.(error)
            subscriber.error(error)
          } catch (raised) {
            subscriber.error(raised)
          }
        },
      )
      return () => controller.abort()
    })
  }

  async #send(request: StreamRequest, signal: AbortSignal) {
    const { defaultConfig, responseHandler = ({ data }) => data } = this.#settings
    const url = new URL(request.url, apiOrigin()).href
    // Any other address gets no defaults, so the session's headers stay away from it.
    const defaults = isProviderAddress(url) ? await defaultConfig?.() : undefined
    const isRead = request.method === 'GET' || request.reads
    // Later spreads win: a request with headers `{ b }` over defaults with `{ a }` carries only
    // `b`. A change gets `false` as its time limit unless one is given.
    const call = { timeout: isRead && readPatience, isChange: !isRead, ...defaults, ...request }
    const reply = await send({ ...call, url, headers: mergeHeaders(call.headers), body: call.data, signal })
    // Awaited before the handler, so its failure takes the error path and no value is emitted.
    await call.onResponse?.(reply)
    return responseHandler(reply)
  }
}
