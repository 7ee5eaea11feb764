import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { readAllCookies } from '@/core/storage/cookies'
import { useCustomerStore } from './customer'
import { fakeBackend } from './fakeBackend'
import { useCustomerNotificationStore } from './notices'

test('a notice stays off for its days, for this customer alone', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const backend = await fakeBackend({ 'main.get_customer': { id: 7, login: 'a' } })
  const customers = useCustomerStore()
  await customers.loadCustomer()
  const notices = useCustomerNotificationStore()
  await notices.disable('telegram', { expires: 1 })
  await notices.disable('telegram', { expires: 30 })
  await notices.disable('promo', { expires: 1 })
  expect(notices.disabledNotifications).toEqual(['telegram', 'promo'])

  vi.advanceTimersByTime(86_400_001)
  await notices.enable('other')
  expect([notices.isEnabled('promo'), notices.isEnabled('telegram')]).toEqual([true, false])

  backend.answers['main.get_customer'] = { id: 8, login: 'b' }
  await customers.reloadCustomer()
  await flushPromises()
  expect(notices.isEnabled('telegram')).toBe(true)
  // A cookie dies after its last moment, by the real clock.
  await expect.poll(() => [...readAllCookies().keys()].filter((name) => name.includes('disabled'))).toEqual([])
  vi.useRealTimers()
})
