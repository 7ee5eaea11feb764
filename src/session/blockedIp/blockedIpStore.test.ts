import { expect, test } from 'vitest'
import { fakeBackend } from '../fakeBackend'
import { useBlockedIpStore } from './blockedIpStore'

const infoPath = '/v1/customer-protected/server-access/blocked-ip-info'
const unblockPath = '/v1/customer-protected/server-access/unblock-ip'

test('lifts what may be lifted; a reload that fails afterwards leaves the other block in sight', async () => {
  const backend = await fakeBackend({
    [infoPath]: {
      service: [
        { service_type: 'HOSTING', is_blocked: true },
        { service_type: 'MAIL', is_blocked: true, is_unblock_allowed: true },
      ],
    },
    [unblockPath]: { error: { code: 'CANNOT_UNBLOCK' } },
  })
  const store = useBlockedIpStore()
  expect([store.isHostingUnblockedOrPending, store.canUnblockSomething]).toEqual([true, false])
  await Promise.all([store.ensureBlockedIpInfo(), store.ensureBlockedIpInfo()])
  expect([backend.count(infoPath), store.canUnblockSomething]).toEqual([1, true])

  await expect(store.unblockIp()).rejects.toMatchObject({
    name: 'RefusalError',
    code: 'CANNOT_UNBLOCK',
  })
  expect(store.isMailUnblockedOrPending).toBe(false)

  backend.answers[unblockPath] = { success: {} }
  backend.answers[infoPath] = () => new Response('', { status: 500 })
  await store.unblockIp()
  expect(backend.requests.find(({ name }) => name === unblockPath)!.body).toEqual({ service_type: ['MAIL'] })
  expect([store.isHostingUnblockedOrPending, store.isMailUnblockedOrPending]).toEqual([false, true])
})
