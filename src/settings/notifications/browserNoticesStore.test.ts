import { afterEach, expect, test } from 'vitest'
import { setNativeBridge, type NativeBridge } from '@/core/native/native'
import { useCustomerStore } from '@/session/customer'
import { fakeBackend } from '@/session/fakeBackend'
import { usePushNotificationsStore } from '@/session/push'
import { useBrowserNoticesStore } from './browserNoticesStore'

const save = '/v1/customer-protected/notification/browser-settings'
const register = '/v1/notification/push/token'
const withdraw = `${register}/remove`

function usePhone() {
  const nothing = async () => null
  const preferences = { get: nothing, set: nothing, remove: nothing, keys: async () => [] }
  setNativeBridge({ platform: 'ios', preferences } as unknown as NativeBridge)
  usePushNotificationsStore().nativePushToken = 'phone'
}
afterEach(() => setNativeBridge(undefined))

test('a device is registered as soon as the account wants its messages', async () => {
  const backend = await fakeBackend({
    'main.get_customer': { id: 1, browserNotifySetting: { mode: 'disabled', sound: true } },
    [save]: { success: { mode: 'ASK', sound: true } },
  })
  await useCustomerStore().loadCustomer()
  usePhone()
  await useBrowserNoticesStore().setPush(true)
  await expect.poll(() => backend.count(register)).toBe(1)
})

test.each([
  [{ success: { mode: 'DISABLED', sound: true } }, false, [withdraw, save]],
  [{ error: { code: 'INVALID_MODE' } }, true, [withdraw, save, register]],
  [{ success: { mode: 'ASK', sound: true } }, true, [withdraw, save, register]],
])('a phone has its token back unless "no push" was saved: %j', async (reply, staysOn, calls) => {
  const backend = await fakeBackend({
    'main.get_customer': { id: 1, browserNotifySetting: { mode: 'ask', sound: true } },
    [save]: reply,
  })
  await useCustomerStore().loadCustomer()
  usePhone()
  const store = useBrowserNoticesStore()

  const [{ status }] = await Promise.allSettled([store.setPush(false)])

  expect([status === 'rejected', store.isPushOn]).toEqual([staysOn, staysOn])
  expect(backend.requests.map(({ name }) => name).filter((name) => name.includes('notification'))).toEqual(calls)
})
