import { afterEach, expect, test } from 'vitest'
import { cachePrefix, createNativeBackend, getCacheBackend } from './cacheBackends'
import { setNativeBridge, type NativeBridge } from '../native/native'

afterEach(() => setNativeBridge(undefined))

const preferences = new Map<string, string>()
const phone = {
  platform: 'ios',
  preferences: {
    get: async (key) => preferences.get(key) ?? null,
    set: async (key, value) => void preferences.set(key, value),
    remove: async (key) => void preferences.delete(key),
    keys: async () => [...preferences.keys()],
    clear: async () => preferences.clear(),
  },
} as Partial<NativeBridge> as NativeBridge

test.each([
  ['the local storage', () => getCacheBackend()!],
  ["the phone's preferences", createNativeBackend],
])('%s: other owners keep their keys', async (_, create) => {
  setNativeBridge(phone)
  localStorage.setItem('other', 'x')
  preferences.set('other', 'x')
  const backend = create()
  await backend.set(`${cachePrefix}a`, 'text')
  expect(await backend.keys()).toEqual([`${cachePrefix}a`])
  expect(await backend.get(`${cachePrefix}a`)).toBe('text')
  await backend.clear()
  expect(await backend.keys()).toEqual([])
  expect([localStorage.getItem('other'), preferences.get('other')]).toEqual(['x', 'x'])
})
