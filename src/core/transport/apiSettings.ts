import type { RequestOptions } from '@/service-definitions/request'
import type { CacheBackend } from './cacheBackends'

/** What every request to the provider brings along unless its call says otherwise. */
export interface RequestDefaults extends Pick<RequestOptions, 'headers' | 'credentials' | 'onResponse'> {
  /** Digest of the session token: keeps the replies of different sessions apart and stands in the errors. */
  session?: string
}

export interface ApiClientConfig {
  apiOrigin?: string
  legacyApiOrigin?: string
  defaultRequestConfig?: RequestDefaults | ((isLegacy: boolean) => Promise<RequestDefaults>)
  /** Lifetimes in ms; `clientMemoryCacheTtl` comes before `memoryCacheTtl`. */
  memoryCacheTtl?: number
  clientMemoryCacheTtl?: number
  storageCacheTtl?: number
  /** A stored reply older than this date empties the whole cache. */
  cacheCompatibilityDate?: Date | string | number
  /** No cache is read; replies are still stored. */
  disableGlobalCache?: boolean
  customCache?: CacheBackend
  onCacheCleared?: () => void
}

let config: ApiClientConfig = {}

export const getApiClientConfig = (): Readonly<ApiClientConfig> => config
export const setApiClientConfig = (settings: ApiClientConfig) => void (config = { ...settings })
export const mergeApiClientConfig = (settings?: ApiClientConfig) => void (config = { ...config, ...settings })

/** Where relative addresses of the API and of the older panel lead, for both request clients. */
export const apiOrigin = () => config.apiOrigin || location.origin
export const legacyOrigin = () => config.legacyApiOrigin || location.origin

/** Only these get the session token, and only their replies have a say in the session. `url` is absolute. */
export const isProviderAddress = (url: string | URL) =>
  [apiOrigin(), legacyOrigin()].some((own) => new URL(own).origin === new URL(url).origin)
