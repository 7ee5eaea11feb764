import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '@/core/text/i18n'
import NotificationHost from './NotificationHost.vue'
import { showNotification, useNotifications } from './notifications'

const { hasNotification, resetNotifications } = useNotifications()

function openPage() {
  const page = mount(NotificationHost, { global: { plugins: [i18n], stubs: { ZorunIcon: true, Transition: false } } })
  const shown = async (milliseconds = 0) => {
    await vi.advanceTimersByTimeAsync(milliseconds)
    return page.findAll('.toast').map((toast) => toast.text())
  }
  return { page, shown }
}

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  resetNotifications()
  vi.useRealTimers()
})

test('toasts are shown one after another, each for its own time', async () => {
  const { shown } = openPage()
  const first = showNotification({ type: 'success', message: 'one' })
  showNotification({ type: 'error', message: 'two' })
  const last = showNotification({ type: 'error', message: 'three', timeout: 3000 })
  expect(await shown()).toEqual(['one'])
  expect(await shown(4900)).toEqual(['one'])
  expect(await shown(200)).toEqual(['two'])
  expect([hasNotification(first), hasNotification(last)]).toEqual([false, true])
  expect(await shown(9800)).toEqual(['two'])
  expect(await shown(200)).toEqual(['three'])
  expect(await shown(3000)).toEqual([])
  expect(hasNotification(last)).toBe(false)
})

test('a toast that stays makes way for an error and comes back', async () => {
  const { page, shown } = openPage()
  const onNotificationClick = vi.fn()
  const eternal = showNotification({ type: 'eternal-info', message: 'stays', onNotificationClick })
  showNotification({ type: 'eternal-info', message: 'waits' })
  expect(await shown(60_000)).toEqual(['stays'])
  showNotification({ type: 'error', message: 'failed' })
  expect(await shown()).toEqual(['failed'])
  expect(hasNotification(eternal)).toBe(true)
  expect(await shown(10_000)).toEqual(['stays'])
  await page.get('button').trigger('click')
  expect(onNotificationClick).not.toHaveBeenCalled()
  expect(await shown()).toEqual(['waits'])
})

test('a reset takes everything away, also what is on the screen', async () => {
  const { shown } = openPage()
  showNotification({ type: 'eternal-error', message: 'one' })
  showNotification({ type: 'eternal-error', message: 'two' })
  expect(await shown()).toEqual(['one'])
  resetNotifications()
  expect(await shown(1000)).toEqual([])
})
