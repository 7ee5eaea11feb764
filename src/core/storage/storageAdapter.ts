/**
 * Entries with a lifetime and tags in the browser's local storage. A full one is emptied. Where that does not help (it may
 * be forbidden), the page goes on with a store of its own, which all namespaces share.
 */

/** Marks entries that are dropped together. */
export enum StorageTag {
  /** Derived from the signed-in customer. */
  CUSTOMER = 'customer',
  /** Outlives a sign-out, an account switch and another language, until it expires: without it money would be lost. */
  KEPT = 'kept',
}

/** The lifetime of what never expires. */
export const forever = Infinity

export interface EntryOptions {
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
/** A function: where the local storage is forbidden, even naming it throws. */
const backing = (): Backing => (inMemory ? memory : localStorage)

export function quietly<Result>(action: () => Result) {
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

/** If the storage is full, it is emptied, and the text is written again. */
function write(key: string, text: string) {
  const attempt = () =>
    quietly(() => {
      backing().setItem(key, text)
      return true
    })
  return attempt() || (clearAllButKept(), attempt())
}

function storageWorks() {
  const probe = `rw-test-${Date.now()}`
  const written = write(probe, probe) && quietly(() => localStorage.getItem(probe))
  quietly(() => localStorage.removeItem(probe))
  return written === probe
}

/** Undefined for what isn't ours: other scripts of this host write to the same storage. */
function readEntry(key: string) {
  const entry = quietly(() => JSON.parse(backing().getItem(key) ?? 'null') as Partial<Entry> | null)
  return entry && typeof entry === 'object' && typeof entry.timestamp === 'number' ? (entry as Entry) : undefined
}

const isAlive = ({ timestamp, lifetime }: Entry) => Date.now() <= timestamp + (lifetime ?? forever) * 1000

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
      if (isAlive(entry)) return entry.value as Value
      removeKey(fullKey(key))
      return null
    },
    set(key: string, value: unknown, { lifetime = defaults.lifetime, tags = [] }: EntryOptions = {}) {
      if (toJson(value) === undefined) return
      const text = JSON.stringify({ lifetime, value, tags, timestamp: Date.now() } satisfies Entry)
      if (write(fullKey(key), text)) return
      fallBackToMemory()
      memory.setItem(fullKey(key), text)
    },
    remove: (key: string) => removeKey(fullKey(key)),
  }
}

/** Asks about every key of the storage, also those that other scripts have written: these have no entry. */
function removeWhere(isMeant: (entry: Entry | undefined) => boolean) {
  quietly(() => {
    const store = backing()
    const keys = Array.from({ length: store.length }, (_, index) => store.key(index)!)
    for (const key of keys) if (isMeant(readEntry(key))) store.removeItem(key)
  })
}

const clearAllButKept = () =>
  removeWhere((entry) => !entry || !isAlive(entry) || !hasTag(entry.tags, [StorageTag.KEPT]))

const namespaces = new Map<string, ReturnType<typeof createNamespace>>()

export const StorageAdapter = {
  /** The first call for a prefix decides its `options`. */
  getStorage(prefix = '_', options = { lifetime: 3600 }) {
    let namespace = namespaces.get(prefix)
    if (!namespace) namespaces.set(prefix, (namespace = createNamespace(prefix, options)))
    return namespace
  },
  removeByTags: (tags: string[]) => removeWhere((entry) => hasTag(entry?.tags, tags)),
  clearAllButKept,
}

export const hasTag = (own: unknown, tags: string[]) => Array.isArray(own) && own.some((tag) => tags.includes(tag))
/** Undefined for what has no JSON: functions, records that hold themselves. */
export const toJson = (value: unknown) => quietly(() => JSON.stringify(value) as string | undefined)
