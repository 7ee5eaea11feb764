import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useSettingsAccessStore } from './accessStore'

test('an account without rules, whose lists come as null, has no restrictions', async () => {
  await fakeBackend({
    '/v1/customer-protected/ip-access/access-policy': { blocked_ip: null, allowed_ip: null, disabled_api_method: null },
  })
  const store = useSettingsAccessStore()
  await store.loadAccessPolicy()
  expect([store.ipList, store.disabledApiMethods]).toEqual([[], []])
})
