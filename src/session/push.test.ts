import { beforeEach, expect, test, vi } from 'vitest'
import { setNativeBridge, type NativeBridge } from '@/core/native/native'
import { useAuthStore } from './auth'
import { useCustomerStore } from './customer'
import { fakeBackend } from './fakeBackend'
import { usePushNotificationsStore } from './push'

const getPushToken = vi.hoisted(() => {
  window.ZORUN_CONFIG = { FIREBASE_CONFIG: { vapidKey: 'key' } as never }
  return vi.fn(async () => 'this browser')
})
vi.mock('./firebase', () => ({ createFirebaseReceiver: async () => ({ getPushToken, onMessage: () => {} }) }))

let backend: Awaited<ReturnType<typeof fakeBackend>>
const register = '/v1/notification/push/token'
const withdraw = '/v1/notification/push/token/remove'

beforeEach(async () => {
  backend = await fakeBackend({ 'main.get_customer': { id: 1, browserNotifySetting: { mode: 'ask' } } })
  vi.stubGlobal('Notification', { permission: 'granted' })
  vi.stubGlobal('PushManager', class {})
  await useAuthStore().setToken('session')
  await useCustomerStore().loadCustomer()
})

test('a browser is registered once a session, and only where the customer has allowed it', async () => {
  const push = usePushNotificationsStore()
  vi.stubGlobal('Notification', { permission: 'denied' })
  await push.setToken()
  vi.stubGlobal('Notification', { permission: 'granted' })
  expect(backend.count(register)).toBe(0)

  await push.setToken()
  await push.setToken()
  expect([backend.count(register), backend.requests.at(-1)!.body]).toEqual([1, { token: 'this browser' }])

  await useAuthStore().setToken('next session')
  await push.setToken()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  getPushToken.mockReturnValueOnce(new Promise(() => {}))
  getPushToken.mockClear()
  const leaving = push.unsetToken()
  await vi.waitFor(() => expect(getPushToken).toHaveBeenCalled())
  await vi.advanceTimersByTimeAsync(5_000) // a messaging service that hangs keeps nobody in his account
  await leaving
  vi.useRealTimers()
  expect(backend.count(withdraw)).toBe(0)
  await push.unsetToken()
  await push.unsetToken()
  expect([backend.count(register), backend.count(withdraw)]).toEqual([2, 1])
})

test('a phone sends the token that its system gave it', async () => {
  setNativeBridge({ platform: 'ios' } as NativeBridge)
  const push = usePushNotificationsStore()
  await expect(push.setToken()).rejects.toMatchObject({ name: 'GetNativePushTokenError' })
  push.nativePushToken = 'phone'
  backend.answers[register] = { result: 'FAIL' }
  await expect(push.setToken()).rejects.toMatchObject({ name: 'SetWebPushTokenError' })
  await push.unsetToken()
  expect([push.nativePushToken, backend.requests.at(-1)!.body]).toEqual(['phone', { token: 'phone' }])
  setNativeBridge(undefined)
})
