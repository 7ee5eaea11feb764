import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { clearStorage } from '@/core/storage/storage'
import { useCustomerStore } from '@/session/customer'
import { fakeBackend } from '@/session/fakeBackend'
import { useCustomerNotificationStore } from '@/session/notices'
import { sleep } from '@/uikit/utilities'
import { useSettingsSecurityBannerStore } from './securityBannerStore'

const isSupported = ref(false)
vi.mock('@/session/webAuthn', () => ({
  useWebAuthn: () => ({ isSupported, supportsWebAuthn: async () => isSupported.value }),
}))

test.each([
  { has: [], badges: [true, false] },
  { has: ['device'], badges: [true, true] },
  { has: ['device', 'twofa'], badges: [false, true] },
  { has: ['device', 'passkey'], badges: [true, false] },
  { has: ['device', 'twofa', 'passkey'], badges: [false, false], isDismissed: true },
  { has: ['twofa'], badges: [false, false], isDismissed: true },
  { has: ['device', 'free'], badges: [false, false], reads: 0 },
  { has: ['device', 'sub-login'], badges: [false, false], reads: 0 },
])('badges of an account with $has', async ({ has, badges, isDismissed = false, reads = 1 }) => {
  await clearStorage()
  const backend = await fakeBackend({
    '/v1/2fa/methods': { method: [{ name: 'totp', enabled: has.includes('twofa') }] },
    '/v1/auth/passkey': { passkey: has.includes('passkey') ? [{ id: 'a' }] : [] },
  })
  isSupported.value = has.includes('device')
  const { customer } = useCustomerStore()
  vi.spyOn(customer, 'isMasterLogin').mockReturnValue(!has.includes('sub-login'))
  vi.spyOn(customer, 'isFreeHosting').mockReturnValue(has.includes('free'))

  const store = useSettingsSecurityBannerStore()
  await store.loadData()
  await store.loadData()
  await sleep(0)
  expect([store.isTwofaBadgeVisible, store.isPasskeyBadgeVisible]).toEqual(badges)
  expect(useCustomerNotificationStore().disabledNotifications.length > 0).toBe(isDismissed)
  expect(backend.count('/v1/2fa/methods')).toBe(reads)
})
