/** What one call may ask of the transport. */
export interface RequestOptions {
  /** Origin against which a relative address is resolved; the API's by default. */
  baseURL?: string
  /** Laid over the default headers; an absent or null one removes the default. */
  headers?: Record<string, string | null | undefined>
  /**
   * It changes nothing, although it is no GET: it clears no cache and is given up when nobody answers. It has failed then; of a
   * change the customer reads that it may have been done.
   */
  reads?: boolean
  /** No cache is read; the fresh reply is still stored. */
  disableCache?: boolean
  disableMemoryCache?: boolean
  disableStorageCache?: boolean
  /** A GET joins an identical one in flight (default). */
  share?: boolean
  retry?: number | false
  retryDelay?: number
  /** An own cache key instead of the one made from address, body and session. */
  key?: string
  /** Label by which `clearApiCache` finds the stored reply; service clients pass their method's. */
  extraCacheKey?: string
  /** Keep the reply, optionally with lifetimes in ms of its own. GET only by default; `false` for a reply with a secret. */
  clientCacheable?: boolean | { memoryCacheTtl?: number; storageCacheTtl?: number }
  cacheable?: boolean
  /** Clear every cached reply once this one has arrived. Default: for every change. */
  invalidateCache?: boolean
  /** On a cache hit ask the server again in the background. Default: for GET. */
  backgroundInvalidateCache?: boolean
  signal?: AbortSignal
  timeout?: number | false
  credentials?: RequestCredentials
  /** Arrives even if the page closes meanwhile. */
  keepalive?: boolean
  /** Without one, a reply that is neither empty nor JSON fails the call. */
  responseType?: 'json' | 'text' | 'blob' | 'arrayBuffer'
  /** A reply with nothing in it fails the call. Else an empty list, which a service may leave out, reads the same. */
  refusesEmpty?: boolean
  /** Stands for the address in errors and logs, which must not see its values; service clients pass their method's. */
  pathTemplate?: string
  /** Told the headers of a reply that the back end has sent for this very call. */
  onHeaders?: (headers: Headers) => void
  /** Replaces the default handling of the reply for this call. */
  onResponse?: (reply: { response: Response; data: unknown }) => void | Promise<void>
}

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/** The one road of every call: an address, a body, and what this call wants of the transport. */
export type RequestFunction = (
  url: string,
  body?: unknown,
  options?: RequestOptions & { method?: string },
) => Promise<unknown>
