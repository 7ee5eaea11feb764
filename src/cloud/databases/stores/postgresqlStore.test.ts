/*
 * Checks against a fake back end that `allowSubnet` builds on the newest list, not on the loaded
 * one, and that it writes nothing when that list unexpectedly comes back empty.
 */
import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCloudPostgresqlStore } from './postgresqlStore'

test('an address joins those made elsewhere, but an empty reply never takes them away', async () => {
  const path = '/v1/cloud/postgresql/s/remote-access'
  let state: { subnet_address?: string[] } = { subnet_address: ['198.51.100.1'] }
  const backend = await fakeBackend({
    // A read has the body '' and leaves the state alone; a write replaces it.
    [path]: (body: typeof state | '') => {
      if (body) state = body
      return { state }
    },
  })
  const store = useCloudPostgresqlStore()
  await store.subnets.load('s')
  state = { subnet_address: ['198.51.100.1', '203.0.113.2'] }
  await store.allowSubnet('203.0.113.1')
  expect(store.subnets.data).toEqual(['198.51.100.1', '203.0.113.2', '203.0.113.1'])

  state = {}
  const before = backend.requests.length
  await expect(store.allowSubnet('203.0.113.3')).rejects.toThrow()
  // The one request is the read, so the edit stopped before its write.
  expect(backend.requests.slice(before)).toMatchObject([{ body: '' }])
})
