import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCustomerStore } from '@/session/customer'
import { useServerStore } from './serverStore'

vi.mock('@/config', async (load) => {
  const { settings, ...others } = await load<typeof import('@/config')>()
  return { ...others, settings: { ...settings, serversWithoutNewPhp: ['web1', 'web2*'] } }
})
beforeEach(() => localStorage.clear())

test.each([
  ['web3', 'free', '8.5', ['8.3', '7.4', '7.1', '7.0', '5.6']],
  ['web1', 'free', '8.0', ['7.4', '7.1', '7.0', '5.6']],
  ['web2', 'hosting', '8.0', ['8.0', '7.4', '7.3', '7.2', '7.1', '7.0', '5.6', '5.3', '5.2']],
  ['web12', 'hosting', '8.5', expect.arrayContaining(['8.5', '5.2'])],
])('%s, %s: up to %s', async (serverName, group, newest, withoutCgi) => {
  await fakeBackend({
    'main.get_customer': { id: 7, serverName, plan: { group } },
    '/v1/customer-protected/info/balance': {},
  })
  await useCustomerStore().loadCustomer()
  const store = useServerStore()
  expect(store.availablePhpVersions[0]).toBe(newest)
  expect(store.availablePhpVersionsApacheModule).toEqual(withoutCgi)
  expect(store.availablePhpBinaries[0]!.file).toBe(`/usr/local/bin/php${newest}`)
})
