import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { isIpv6, removeCidrSuffix } from './addresses'
import { useVpsNetworkStore } from './vpsNetworkStore'

test.each([
  ['10.0.0.5/32', false, '10.0.0.5'],
  ['10.0.0.5/', false, '10.0.0.5/'],
  ['2001:db8::/64', true, '2001:db8::'],
])('the address %s', (address, expected, bare) => {
  expect([isIpv6(address), removeCidrSuffix(address)]).toEqual([expected, bare])
})

test('addresses and prices fail without a word; limits and a refused network do not', async () => {
  const broken = () => new Response('{}', { status: 400 })
  const limits = '/v1/vps-protected/network/limits'
  const backend = await fakeBackend({
    '/v1/vps/network': broken,
    '/v1/vps-protected/network/pricing': broken,
    '/v1/vps/private-network': { error: { code: 'LIMIT_REACHED' } },
    [limits]: { limits: [] },
  })
  const store = useVpsNetworkStore()
  expect([await store.loadNetworkInfo(), await store.loadNetworkPricing()]).toEqual([undefined, undefined])
  await expect(store.createPrivateNetwork('ru1')).rejects.toMatchObject({ name: 'AnonymousError' })

  await store.getCustomerNetworkLimits()
  backend.answers[limits] = broken
  await expect(store.getCustomerNetworkLimits()).rejects.toThrow()
  expect(store.customerNetworkLimits).toEqual({ limits: [] })
})
