import { clear, createStore, del, get, keys, set } from 'idb-keyval'
import { getApiClientConfig } from './apiSettings'
import { native } from '../native/native'

/** Where replies outlive the page. */
export interface CacheBackend {
  get(key: string): Promise<string | null>
  set(key: string, text: string): Promise<void>
  remove(key: string): Promise<void>
  clear(): Promise<void>
  keys(): Promise<string[]>
}

export const cachePrefix = '$zorun-api_'
const nativePrefix = 'api-client-custom-cache_'

class IndexedDbCacheBackend implements CacheBackend {
  readonly #store = createStore('AppCacheDB', 'cacheStore')
  get = async (key: string) => (await get<string>(key, this.#store)) ?? null
  set = (key: string, text: string) => set(key, text, this.#store)
  remove = (key: string) => del(key, this.#store)
  clear = () => clear(this.#store)
  keys = () => keys<string>(this.#store)
}

/** Shares the local storage with others, whose keys it leaves alone. */
class LocalStorageCacheBackend implements CacheBackend {
  get = async (key: string) => localStorage.getItem(key)
  set = async (key: string, text: string) => localStorage.setItem(key, text)
  remove = async (key: string) => localStorage.removeItem(key)
  clear = async () => (await this.keys()).forEach((key) => localStorage.removeItem(key))
  keys = async () => Object.keys(localStorage).filter((key) => key.startsWith(cachePrefix))
}

export function createNativeBackend(): CacheBackend {
  const preferences = native()!.preferences
  const keys = async () => (await preferences.keys()).filter((key) => key.startsWith(nativePrefix))
  return {
    get: (key) => preferences.get(nativePrefix + key),
    set: (key, text) => preferences.set(nativePrefix + key, text),
    remove: (key) => preferences.remove(nativePrefix + key),
    clear: async () => void (await Promise.all((await keys()).map((key) => preferences.remove(key)))),
    keys: async () => (await keys()).map((key) => key.slice(nativePrefix.length)),
  }
}

let browserBackend: CacheBackend | undefined

export function getCacheBackend(): CacheBackend | undefined {
  const { customCache } = getApiClientConfig()
  if (customCache) return customCache
  if (!browserBackend && globalThis.indexedDB) browserBackend = new IndexedDbCacheBackend()
  if (!browserBackend && globalThis.localStorage) browserBackend = new LocalStorageCacheBackend()
  return browserBackend
}
