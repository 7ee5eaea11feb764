import { expect, test } from 'vitest'
import { useAuthStore } from '@/session/auth'
import { fakeBackend } from '@/session/fakeBackend'
import { useIpStore } from './ipStore'

const list = '/v1/network/ip'
const domains = '/v1/site-protected/network/ip/192.0.2.1/domain'

async function start() {
  const backend = await fakeBackend({ [list]: { ip: [{ address: '192.0.2.1', domain_ids: [5, 7] }] } })
  await useAuthStore().setToken('token')
  const store = useIpStore()
  const [ip] = await store.loadIps()
  return { backend, store, ip: ip! }
}

test('a save keeps the domains that the page has never seen', async () => {
  const { backend, store, ip } = await start()
  backend.answers[list] = { ip: [{ address: '192.0.2.1', domain_ids: [5, 7, 9] }] }
  backend.answers[domains] = { success: true }
  expect(await store.setDomainsIp(ip, { added: ['12'], removed: ['5'] })).toEqual(['7', '9', '12'])
})

test('an address that is gone already counts as removed', async () => {
  const { backend, store, ip } = await start()
  backend.answers[`${list}/192.0.2.1`] = () => new Response('', { status: 404 })
  backend.answers[list] = {}
  await store.removeIp(ip)
  expect(store.ips).toEqual([])
})
