import { clear, createStore, del, get, keys, set } from 'idb-keyval'
import { getApiClientConfig } from './apiSettings'
import { native } from './native'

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

function createIndexedDbBackend(): CacheBackend {
  const store = createStore('AppCacheDB', 'cacheStore')
  return {
    get: async (key) => (await get<string>(key, store)) ?? null,
    set: (key, text) => set(key, text, store),
    remove: (key) => del(key, store),
    clear: () => clear(store),
    keys: () => keys(store),
  }
}

/** Shares the local storage with others, whose keys it leaves alone. */
function createLocalStorageBackend(): CacheBackend {
  const keys = () => Object.keys(localStorage).filter((key) => key.startsWith(cachePrefix))
  return {
    get: async (key) => localStorage.getItem(key),
    set: async (key, text) => localStorage.setItem(key, text),
    remove: async (key) => localStorage.removeItem(key),
    clear: async () => keys().forEach((key) => localStorage.removeItem(key)),
    keys: async () => keys(),
  }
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
  if (!browserBackend && globalThis.indexedDB) browserBackend = createIndexedDbBackend()
  if (!browserBackend && globalThis.localStorage) browserBackend = createLocalStorageBackend()
  return browserBackend
}
