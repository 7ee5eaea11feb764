import { expect, test, vi } from 'vitest'
import { useAuthStore } from '@/session/auth'
import { connectSession } from '@/session/connect'
import { fakeBackend } from '@/session/fakeBackend'
import { useBannerStore } from './store'

test('a list that was on its way when the customer left is asked for again for the next one', async () => {
  const answers: ((reply: object) => void)[] = []
  const hold = () => new Promise((resolve) => answers.push(resolve))
  await fakeBackend({ '/v1/promo-manager/banners': hold })
  connectSession()
  const store = useBannerStore()
  const first = store.ensureBanners()
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  useAuthStore().notifyAboutSwitch()
  const next = store.ensureBanners()
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!({ banner_list: [{ id: 'a' }] })
  await next
  answers[0]!({ banner_list: [] })
  await first
  expect(store.banners).toEqual([{ id: 'a' }])
})

test('a service that fails is told to nobody', async () => {
  const active = vi.fn(() => Promise.reject(new Error('down')))
  await fakeBackend({ '/v1/promo-manager-customer-protected/customer-banner/active': active })
  useBannerStore().askForActiveBanners()
  await vi.waitFor(() => expect(active).toHaveBeenCalled())
  await new Promise((resolve) => setTimeout(resolve)) // an unhandled failure fails the test run
})
