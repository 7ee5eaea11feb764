/**
 * Replies kept for the next call: for seconds in this page, for a day in the browser. The browser's store may fail or
 * never answer; no call fails or waits long for it.
 */
import { getApiClientConfig } from './apiSettings'
import { getCacheBackend, type CacheBackend } from './cacheBackends'
import { holdsSecret } from './secrets'

interface Entry {
  data: unknown
  timestamp: number
  extraCacheKey?: string
}

/** Kept as text: every reader gets a copy of its own to change. */
const memory = new Map<string, string>()
const dropListeners: (() => void)[] = []
let clearings = 0
/** Labels by when their entries were dropped, '' standing for all; holds even where the browser's store refused. */
const droppedAt = new Map<string, number>()

/** How often the cache was cleared: a reply asked for before the last time is out of date. */
export const clearingCount = () => clearings
export const onClearing = (listener: () => void) => void dropListeners.push(listener)

const patience = 500
let overdue = 0

/** Undefined when the store fails or takes too long. While one answer is overdue, nobody waits for another. */
async function useStore<T>(use: (backend: CacheBackend) => Promise<T>): Promise<T | undefined> {
  const work = (async () => {
    const backend = getCacheBackend()
    return backend && (await use(backend))
  })().catch(() => undefined)
  if (overdue) return undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => {
      overdue++
      void work.then(() => overdue--)
      resolve(undefined)
    }, patience)
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}

function parse(text: string | null | undefined): Entry | undefined {
  try {
    const entry = JSON.parse(text ?? '') as Entry | null
    return entry && typeof entry === 'object' ? entry : undefined
  } catch {
    return undefined
  }
}

const isYounger = ({ timestamp }: Entry, lifetime: number) => Date.now() - timestamp < lifetime
const wasDropped = ({ timestamp, extraCacheKey = '' }: Entry) =>
  timestamp < Math.max(droppedAt.get('') ?? 0, droppedAt.get(extraCacheKey) ?? 0)

export function readMemory(key: string, lifetime: number) {
  const entry = parse(memory.get(key))
  if (entry && isYounger(entry, lifetime)) return entry
  memory.delete(key)
  return undefined
}

export async function readStorage(key: string, lifetime: number) {
  const text = await useStore((backend) => backend.get(key))
  if (text == null) return undefined
  const entry = parse(text)
  const { cacheCompatibilityDate } = getApiClientConfig()
  if (entry && cacheCompatibilityDate && entry.timestamp < new Date(cacheCompatibilityDate).getTime()) {
    await clearApiCache()
    return undefined
  }
  if (entry?.data && isYounger(entry, lifetime) && !wasDropped(entry)) return entry
  void useStore((backend) => backend.remove(key))
  return undefined
}

export function keepReply(key: string, data: unknown, extraCacheKey?: string) {
  const text = JSON.stringify({ data: data || {}, timestamp: Date.now(), extraCacheKey })
  memory.set(key, text)
  const isSecret = holdsSecret(data)
  void useStore((backend) => (isSecret ? backend.remove(key) : backend.set(key, text)))
}

export function dropReply(key: string, alsoStored = true) {
  memory.delete(key)
  if (alsoStored) void useStore((backend) => backend.remove(key))
}

/** For this page alone: what another tab has changed is dropped here too. */
export function clearApiMemoryCache() {
  clearings++
  memory.clear()
  dropListeners.forEach((listener) => listener())
}

/** Drops every kept reply, or those of the given labels (`SomeClient.methodCacheKey`). */
export async function clearApiCache({ extraCacheKey }: { extraCacheKey?: string | readonly string[] } = {}) {
  clearApiMemoryCache()
  const labels = extraCacheKey === undefined ? undefined : [extraCacheKey].flat()
  for (const label of labels ?? ['']) droppedAt.set(label, Date.now())
  await useStore(async (backend) => {
    if (!labels) return backend.clear()
    for (const key of await backend.keys()) {
      const label = parse(await backend.get(key))?.extraCacheKey
      if (label && labels.includes(label)) await backend.remove(key)
    }
  })
  getApiClientConfig().onCacheCleared?.()
}
