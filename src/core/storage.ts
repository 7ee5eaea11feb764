/**
 * Small values that survive a reload: in the browser's local storage, on phones in the native preferences. No operation
 * fails its caller: what can't be read is null, what can't be written is dropped.
 */
import { native } from './native'

/** The lifetime of what never expires. Without a lifetime an entry lives for an hour in the browser. */
export const forever = Infinity

/** Marks entries that are dropped together. */
export enum StorageTag {
  /** Derived from the signed-in customer. */
  CUSTOMER = 'customer',
}

interface EntryOptions {
  /** In seconds. */
  lifetime?: number
  tags?: string[]
}

interface Entry {
  /** In seconds; `forever` becomes null in JSON. */
  lifetime: number | null
  value: unknown
  tags: string[]
  /** Written at, in ms. */
  timestamp: number
}

type Backing = Pick<Storage, 'length' | 'key' | 'getItem' | 'setItem' | 'removeItem' | 'clear'>

class MemoryStorage implements Backing {
  private entries = new Map<string, string>()
  get length() {
    return this.entries.size
  }
  key = (index: number) => [...this.entries.keys()][index] ?? null
  getItem = (key: string) => this.entries.get(key) ?? null
  setItem = (key: string, text: string) => void this.entries.set(key, text)
  removeItem = (key: string) => void this.entries.delete(key)
  clear = () => this.entries.clear()
}

const memory = new MemoryStorage()
let inMemory = false
/** The very access to a forbidden local storage throws. */
const backing = (): Backing => (inMemory ? memory : localStorage)

function quietly<Result>(action: () => Result) {
  try {
    return action()
  } catch {
    return undefined
  }
}

function fallBackToMemory() {
  inMemory = true
  memory.clear()
  quietly(() => localStorage.clear())
}

function storageWorks() {
  const probe = `rw-test-${Date.now()}`
  return quietly(() => {
    localStorage.setItem(probe, probe)
    const written = localStorage.getItem(probe)
    localStorage.removeItem(probe)
    return written === probe
  })
}

/** Keys of other owners hold anything at all. */
function readEntry(key: string) {
  const entry = quietly(() => JSON.parse(backing().getItem(key) ?? 'null') as Partial<Entry> | null)
  return entry && typeof entry === 'object' && typeof entry.timestamp === 'number' ? (entry as Entry) : undefined
}

function removeKey(key: string) {
  memory.removeItem(key)
  quietly(() => localStorage.removeItem(key))
}

function createNamespace(prefix: string, defaults: { lifetime: number }) {
  if (!inMemory && !storageWorks()) fallBackToMemory()
  const fullKey = (key: string) => `${prefix}_${key}`
  return {
    get<Value>(key: string): Value | null {
      const entry = readEntry(fullKey(key))
      if (!entry) return null
      if (Date.now() <= entry.timestamp + (entry.lifetime ?? forever) * 1000) return entry.value as Value
      removeKey(fullKey(key))
      return null
    },
    set(key: string, value: unknown, { lifetime = defaults.lifetime, tags = [] }: EntryOptions = {}) {
      if (toJson(value) === undefined) return
      const text = JSON.stringify({ lifetime, value, tags, timestamp: Date.now() } satisfies Entry)
      try {
        backing().setItem(fullKey(key), text)
      } catch {
        fallBackToMemory()
        memory.setItem(fullKey(key), text)
      }
    },
    remove: (key: string) => removeKey(fullKey(key)),
  }
}

const namespaces = new Map<string, ReturnType<typeof createNamespace>>()

/** The browser's side. All namespaces share one store: the local storage or, once that has failed, one in the page. */
export const StorageAdapter = {
  /** The options of the first request for a prefix stay. */
  getStorage(prefix = '_', options = { lifetime: 3600 }) {
    let namespace = namespaces.get(prefix)
    if (!namespace) namespaces.set(prefix, (namespace = createNamespace(prefix, options)))
    return namespace
  },
  removeByTags(tags: string[]) {
    quietly(() => {
      const store = backing()
      const keys = Array.from({ length: store.length }, (_, index) => store.key(index)!)
      for (const key of keys) if (hasTag(readEntry(key)?.tags, tags)) store.removeItem(key)
    })
  },
  clear: () => void quietly(() => backing().clear()),
}

const hasTag = (own: unknown, tags: string[]) => Array.isArray(own) && own.some((tag) => tags.includes(tag))
/** Undefined for what has no JSON: functions, records that hold themselves. */
const toJson = (value: unknown) => quietly(() => JSON.stringify(value) as string | undefined)

/** On phones a value and its expiry and tags are three preferences. */
const phoneKeys = (key: string, prefix = '') => {
  const value = `${prefix}_${key}`
  return { value, expiry: `${value}_expiration`, tags: `${value}_tags` }
}
const ignore = () => {}

export async function getStorageItem<Value>(key: string, prefix?: string): Promise<Value | null> {
  const preferences = native()?.preferences
  if (!preferences) return StorageAdapter.getStorage(prefix).get<Value>(key)
  const keys = phoneKeys(key, prefix)
  try {
    const expiry = await preferences.get(keys.expiry)
    if (expiry && Date.now() > Number(expiry)) {
      await Promise.all(Object.values(keys).map((name) => preferences.remove(name)))
      return null
    }
    const text = await preferences.get(keys.value)
    if (!text) return null
    const parsed = quietly(() => JSON.parse(text) as Value)
    return parsed === undefined ? (text as Value) : parsed // earlier versions of the app wrote texts as they are
  } catch {
    return null
  }
}

/** In the browser the value is there when this returns; on phones the next read finds it. */
export function setStorageItem(key: string, value: unknown, prefix?: string, options: EntryOptions = {}) {
  const preferences = native()?.preferences
  if (!preferences) return StorageAdapter.getStorage(prefix).set(key, value, options)
  const text = toJson(value)
  if (text === undefined) return
  const keys = phoneKeys(key, prefix)
  const { lifetime = forever, tags } = options
  const write = (name: string, content: string | undefined) =>
    void (content === undefined ? preferences.remove(name) : preferences.set(name, content)).catch(ignore)
  write(keys.value, text)
  write(keys.expiry, lifetime === forever ? undefined : String(Date.now() + lifetime * 1000))
  write(keys.tags, tags && toJson(tags))
}

export function removeStorageItem(key: string, prefix?: string) {
  const preferences = native()?.preferences
  if (!preferences) return StorageAdapter.getStorage(prefix).remove(key)
  for (const name of Object.values(phoneKeys(key, prefix))) void preferences.remove(name).catch(ignore)
}

/** Everything, the transport's cached replies and every other owner's keys included. */
export async function clearStorage() {
  const preferences = native()?.preferences
  if (preferences) await preferences.clear().catch(ignore)
  else StorageAdapter.clear()
}

export async function removeStorageItemsByTags(tags: string[]) {
  const preferences = native()?.preferences
  if (!preferences) return StorageAdapter.removeByTags(tags)
  const drop = async (tagKey: string) => {
    const own = await preferences.get(tagKey)
    if (
      !hasTag(
        quietly(() => JSON.parse(own ?? '')),
        tags,
      )
    )
      return
    const key = tagKey.slice(0, -'_tags'.length)
    await Promise.all([tagKey, key, `${key}_expiration`].map((name) => preferences.remove(name)))
  }
  const keys = await preferences.keys().catch(() => [])
  await Promise.all(keys.filter((key) => key.endsWith('_tags')).map((key) => drop(key).catch(ignore)))
}
