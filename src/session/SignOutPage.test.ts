import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { MainService } from '@/core/transport/mainService'
import { useAuthStore } from './auth'
import { fakeBackend } from './fakeBackend'
import { usePushNotificationsStore } from './push'
import SignOutPage from './SignOutPage.vue'

vi.mock('vue-router', () => ({ useRouter: () => ({ replace: async () => {} }) }))

async function signOut(withdrawal: Promise<void>) {
  const { requests } = await fakeBackend({ 'login.logout': () => new Promise(() => {}) })
  await Promise.all([useAuthStore().setToken('old'), writeCookie(MainService.COOKIE_KEY, 'old')])
  usePushNotificationsStore().unsetToken = () => withdrawal
  mount(SignOutPage)
  const revoked = () => requests.find(({ name }) => name === '/v1/auth/logout')?.headers.get('authorization')
  return { revoked, asked: () => requests.map(({ name }) => name) }
}

test('the session ends also where the older panel does not answer', async () => {
  const { revoked, asked } = await signOut(Promise.resolve())
  await vi.waitFor(() => expect(revoked()).toBe('Bearer old'))
  expect(asked()).toContain('login.logout')
})

test('a slow sign-out ends its own session, not that of who has signed in beside meanwhile', async () => {
  let withdraw = () => {}
  const { revoked, asked } = await signOut(new Promise((resolve) => (withdraw = resolve)))
  await vi.waitFor(async () => expect(await useAuthStore().getToken()).toBe(''))
  await writeCookie(MainService.COOKIE_KEY, 'new')
  withdraw()
  await vi.waitFor(() => expect(revoked()).toBe('Bearer old'))
  expect(asked()).not.toContain('login.logout')
  expect(await readCookie(MainService.COOKIE_KEY)).toBe('new')
})

test('who closes the page before any answer leaves neither session in the browser', async () => {
  await signOut(new Promise(() => {}))
  await vi.waitFor(async () => expect(await useAuthStore().getToken()).toBe(''))
  window.dispatchEvent(new Event('pagehide'))
  expect(await readCookie(MainService.COOKIE_KEY)).toBe('')
})
