import { expect, test } from 'vitest'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { useAddressStore } from './addressStore'

test('an address that an earlier press has attached unanswered is there; one that another server has got is gone', async () => {
  const server = { id: 'blog', additional_ip_address: ['192.0.2.7/32'] } as VpsInfo
  await fakeBackend({ '/v1/vps/network': { additional_ip: [] }, '/v1/vps/manage/server/blog': { vps: server } })
  const store = useAddressStore()
  expect(await store.link('192.0.2.7/32', server)).toEqual({ needsManualStep: false })
  await expect(store.link('192.0.2.8/32', server)).rejects.toThrow('уже удален или перенесен')
})

test('a private address that is in use by the server itself is the wanted one', async () => {
  const server = { id: 'blog', private_network: [{ network: { id: 'n' }, ip: ['10.16.0.4'] }] } as VpsInfo
  await fakeBackend({
    '/v1/vps/manage/server/blog/private-network/n/attach': { error: { code: 'ADDRESS_ALREADY_RESERVED' } },
    '/v1/vps/manage/server/blog': { vps: server },
  })
  const store = useAddressStore()
  expect(await store.joinPrivateNetwork('10.16.0.4', server, 'n')).toEqual({ needsManualStep: false })
  await expect(store.joinPrivateNetwork('10.16.0.5', server, 'n')).rejects.toThrow('уже используется')
})
