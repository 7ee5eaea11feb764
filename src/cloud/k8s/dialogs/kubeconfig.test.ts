import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test, vi } from 'vitest'
import { setNativeBridge, type NativeBridge } from '@/core/native/native'
import { mergeApiClientConfig } from '@/core/transport/apiSettings'
import { kubeconfigDownload } from './kubeconfig'

afterEach(() => {
  setNativeBridge(undefined)
  vi.unstubAllGlobals()
})

test.each([
  ['/v1/kubeconfig', true],
  ['https://api.example/v1/kubeconfig', true],
  ['https://older.example/kubeconfig', false],
  ['//api.example.evil.example/kubeconfig', false],
])('a phone saves %s; the token goes along: %s', async (kubeconfig, hasToken) => {
  setActivePinia(createPinia())
  mergeApiClientConfig({ apiOrigin: 'https://api.example', legacyApiOrigin: 'https://older.example' })
  const saveFile = vi.fn()
  const preferences = { get: async () => 'token' }
  setNativeBridge({ platform: 'ios', saveFile, preferences } as unknown as NativeBridge)
  const fetch = vi.fn(async (_: URL, _init: { headers: Headers }) => new Response('kind: Config'))
  vi.stubGlobal('fetch', fetch)

  await kubeconfigDownload({ id: '1', slug: 'shop', status: 'HEALTHY', kubeconfig })?.onClick()

  expect(fetch.mock.lastCall?.[1].headers.has('Authorization')).toBe(hasToken)
  expect(saveFile).toHaveBeenCalledWith('kubeconfig-shop.yaml', expect.anything())
})
