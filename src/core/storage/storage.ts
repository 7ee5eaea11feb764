/**
 * Small values that survive a reload: in the browser's local storage, on phones in the native preferences. No operation
 * fails its caller: what can't be read is null, what can't be written is dropped.
 */
import { native } from '../native/native'
import { forever, hasTag, quietly, StorageAdapter, StorageTag, toJson, type EntryOptions } from './storageAdapter'

export {
  /** For what must outlive the hour that an entry has in the browser. */
  forever,
  StorageTag,
}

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

/** Everything but what is marked as kept; the transport's cached replies and every other owner's keys go too. */
export async function clearStorage() {
  const preferences = native()?.preferences
  if (!preferences) return StorageAdapter.clearAllButKept()
  const keys = await preferences.keys().catch(() => [])
  async function isAlive(key: string) {
    const expiry = await preferences!.get(`${key}_expiration`).catch(() => null)
    return !expiry || Date.now() <= Number(expiry)
  }
  const kept = await findTagged(keys, [StorageTag.KEPT], isAlive)
  await Promise.all(keys.filter((key) => !kept.includes(key)).map((key) => preferences.remove(key).catch(ignore)))
}

/** On phones: the preferences that make up the entries with one of the tags. */
async function findTagged(keys: string[], tags: string[], isWanted = async (_key: string) => true) {
  const preferences = native()!.preferences
  const isMeant = async (tagKey: string) => {
    const text = await preferences.get(tagKey).catch(() => null)
    const own = quietly(() => JSON.parse(text ?? '') as unknown)
    return hasTag(own, tags) && isWanted(tagKey.slice(0, -'_tags'.length))
  }
  const tagKeys = keys.filter((key) => key.endsWith('_tags'))
  const meant = await Promise.all(tagKeys.map(isMeant))
  return tagKeys
    .filter((_, index) => meant[index])
    .flatMap((tagKey) => {
      const key = tagKey.slice(0, -'_tags'.length)
      return [tagKey, key, `${key}_expiration`]
    })
}

export async function removeStorageItemsByTags(tags: string[]) {
  const preferences = native()?.preferences
  if (!preferences) return StorageAdapter.removeByTags(tags)
  const meant = await findTagged(await preferences.keys().catch(() => []), tags)
  await Promise.all(meant.map((key) => preferences.remove(key).catch(ignore)))
}
