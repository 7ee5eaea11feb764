import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { NativeBridge } from '../native/native'

const preferences = new Map<string, string>()
const phone = {
  platform: 'android',
  preferences: {
    get: async (key) => preferences.get(key) ?? null,
    set: async (key, value) => void preferences.set(key, value),
    remove: async (key) => void preferences.delete(key),
    keys: async () => [...preferences.keys()],
    clear: async () => preferences.clear(),
  } satisfies NativeBridge['preferences'],
} as unknown as NativeBridge

/** Each test is a page of its own: the choice of the backing store lasts as long as the page. */
async function openPage(bridge?: NativeBridge) {
  vi.resetModules()
  const { setNativeBridge } = await import('../native/native')
  setNativeBridge(bridge)
  return import('./storage')
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  localStorage.clear()
  preferences.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

describe.each([
  ['a browser', undefined],
  ['a phone', phone],
])('storage in %s', (_, bridge) => {
  it('gives back what was written', async () => {
    const { getStorageItem, setStorageItem, removeStorageItem } = await openPage(bridge)
    for (const value of ['text', '007', '123', 5, false, null, { list: [1] }]) {
      setStorageItem('key', value, 'prefix')
      expect(await getStorageItem('key', 'prefix')).toEqual(value)
    }
    setStorageItem('key', () => {}, 'prefix') // has no text, so the old value stays
    expect(await getStorageItem('key', 'prefix')).toEqual({ list: [1] })
    expect(await getStorageItem('key')).toBeNull()
    removeStorageItem('key', 'prefix')
    expect(await getStorageItem('key', 'prefix')).toBeNull()
  })

  it('keeps entries for their lifetime', async () => {
    const { getStorageItem, setStorageItem, forever } = await openPage(bridge)
    setStorageItem('kept', 1, 'p', { lifetime: forever })
    setStorageItem('short', 1, 'p', { lifetime: 10 })
    setStorageItem('written anew', 1, 'p', { lifetime: 10 })
    setStorageItem('written anew', 2, 'p', { lifetime: forever })
    setStorageItem('default', 1, 'p')
    vi.advanceTimersByTime(11_000)
    expect(await getStorageItem('short', 'p')).toBeNull()
    expect(await getStorageItem('written anew', 'p')).toBe(2)
    vi.advanceTimersByTime(3_600_000)
    expect(await getStorageItem('default', 'p')).toBe(bridge ? 1 : null)
    expect(await getStorageItem('kept', 'p')).toBe(1)
  })

  it('drops entries by tag, and everything at once but what is kept', async () => {
    const { clearStorage, getStorageItem, removeStorageItemsByTags, setStorageItem, StorageTag } =
      await openPage(bridge)
    localStorage.setItem('of another owner', 'null')
    setStorageItem('menu', 1, 'p', { tags: ['customer', 'menu'] })
    setStorageItem('taken over', 1, 'p', { tags: ['customer'] })
    setStorageItem('taken over', 2, 'p')
    setStorageItem('open charge', 3, 'p', { tags: [StorageTag.KEPT], lifetime: 10 })
    await removeStorageItemsByTags(['customer'])
    expect(await getStorageItem('menu', 'p')).toBeNull()
    expect(await getStorageItem('taken over', 'p')).toBe(2)
    await clearStorage()
    expect(await getStorageItem('taken over', 'p')).toBeNull()
    expect(await getStorageItem('open charge', 'p')).toBe(3)
    vi.advanceTimersByTime(11_000)
    await clearStorage()
    expect(bridge ? preferences.size : localStorage.length, 'nothing outlives its time').toBe(0)
  })
})

it('reads texts that earlier versions of the phone app wrote', async () => {
  const { getStorageItem } = await openPage(phone)
  preferences.set('p_key', 'plain text')
  expect(await getStorageItem('key', 'p')).toBe('plain text')
})

it('makes room in a full local storage, but not of what is kept', async () => {
  const { getStorageItem, setStorageItem, StorageTag } = await openPage()
  setStorageItem('open charge', 1, 'p', { tags: [StorageTag.KEPT] })
  localStorage.setItem('of another owner', 'x'.repeat(100))
  const browserStorage = localStorage
  vi.stubGlobal('localStorage', {
    get length() {
      return browserStorage.length
    },
    key: (index: number) => browserStorage.key(index),
    getItem: (key: string) => browserStorage.getItem(key),
    removeItem: (key: string) => browserStorage.removeItem(key),
    setItem(key: string, text: string) {
      if (browserStorage.getItem('of another owner')) throw new DOMException('full', 'QuotaExceededError')
      browserStorage.setItem(key, text)
    },
  })
  setStorageItem('after', 2, 'p')
  expect(browserStorage.getItem('p_after')).toContain('2')
  expect(await getStorageItem('open charge', 'p')).toBe(1)
})

it('goes on in the page when the local storage takes nothing', async () => {
  const { getStorageItem, setStorageItem } = await openPage()
  setStorageItem('before', 1, 'p')
  const browserStorage = localStorage
  const full = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  vi.stubGlobal('localStorage', { setItem: full, removeItem: () => {}, clear: () => browserStorage.clear() })
  setStorageItem('after', 2, 'p')
  expect(await getStorageItem('after', 'p')).toBe(2)
  expect(await getStorageItem('before', 'p')).toBeNull()
  expect(browserStorage).toHaveLength(0)
})
