import { expect, test, vi } from 'vitest'
import { sleep } from '@/uikit/utilities'
import { useStartupDialog } from './useStartupDialog'

const account = vi.hoisted(() => ({ route: '', offer: true, phone: false, staff: false, cookie: '' }))
const ignoreNotice = vi.hoisted(() => vi.fn())

vi.mock('vue-router', () => ({ useRoute: () => ({ name: account.route }) }))
vi.mock('@/core/features', () => ({ isFeatureEnabled: () => true }))
vi.mock('@/core/storage/cookies', () => ({ readCookie: () => account.cookie, writeCookie: () => {} }))
vi.mock('@/session/auth', () => ({ useAuthStore: () => ({ isStaffLogin: () => account.staff }) }))
vi.mock('@/settings', () => ({
  SettingsCommonPhoneVerifyModal: 'phone',
  SettingsCommonNotificationTelegramModal: 'telegram',
}))
vi.mock('@/session/customer', () => ({
  useCustomerStore: () => ({
    ignoreNotice,
    customer: {
      getId: () => 1,
      isEulaAccepted: () => true,
      isOfferAccepted: () => account.offer,
      isPhoneVerificationNeeded: () => account.phone,
      isFreeHosting: () => false,
      getUserNotice: () => ({ showTelegramNotificationsModal: true }),
    },
  }),
}))

test.each([
  [{}, 'telegram'],
  [{ route: 'cloud-servers-list' }, undefined],
  [{ offer: false, phone: true }, undefined],
  [{ phone: true }, 'phone'],
  [{ phone: true, staff: true }, 'telegram'],
  [{ phone: true, cookie: 'true' }, 'telegram'],
])('on a server page, but for %o, the console opens %s', async (facts, expected) => {
  Object.assign(account, { route: 'cloud-servers-slug', offer: true, phone: false, staff: false, cookie: '' }, facts)
  ignoreNotice.mockClear()
  const dialog = useStartupDialog()
  await sleep(0)
  expect(dialog.opening?.content).toBe(expected)
  dialog.close()
  await sleep(0)
  expect(ignoreNotice).toHaveBeenCalledTimes(expected === 'telegram' ? 1 : 0)
})
