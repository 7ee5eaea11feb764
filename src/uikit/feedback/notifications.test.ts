import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '@/core/text/i18n'
import { useRunning } from '../actions/useRunning'
import NotificationHost from './NotificationHost.vue'
import { showNotification, useNotifications, type NotificationType } from './notifications'

const { hasNotification, resetNotifications } = useNotifications()

function openPage() {
  const page = mount(NotificationHost, {
    global: { plugins: [i18n], stubs: { ZorunIcon: true, TransitionGroup: true } },
  })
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

test('the newest toast is seen at once, above the others; each stays for its own time', async () => {
  const { shown } = openPage()
  const first = showNotification({ type: 'success', message: 'one' })
  showNotification({ type: 'error', message: 'two' })
  const last = showNotification({ type: 'error', message: 'three', timeout: 3000 })
  expect(await shown()).toEqual(['three', 'two', 'one'])
  expect(await shown(3100)).toEqual(['two', 'one'])
  expect([hasNotification(first), hasNotification(last)]).toEqual([true, false])
  expect(await shown(2000)).toEqual(['two'])
  showNotification({ type: 'error', message: 'two' })
  expect(await shown(9000)).toEqual(['two'])
  expect(await shown(1000)).toEqual([])
})

test('a toast that comes while another tab is in front begins its time when the customer is back', async () => {
  const { shown } = openPage()
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  showNotification({ type: 'error', message: 'refused' })
  expect(await shown(60_000)).toEqual(['refused'])
  hidden.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  expect(await shown(9000)).toEqual(['refused'])
  expect(await shown(1000)).toEqual([])
})

test('one of the toasts that stay stands at a time, and is left by its cross', async () => {
  const { page, shown } = openPage()
  const onNotificationClick = vi.fn()
  showNotification({ type: 'eternal-info', message: 'stays', onNotificationClick })
  showNotification({ type: 'eternal-info', message: 'waits' })
  showNotification({ type: 'error', message: 'failed' })
  expect(await shown()).toEqual(['failed', 'stays'])
  expect(await shown(60_000)).toEqual(['stays'])
  await page.get('button').trigger('click')
  expect(onNotificationClick).not.toHaveBeenCalled()
  expect(await shown()).toEqual(['waits'])
})

test('the next press takes away what the last one has said, and nothing else; money stands on top', async () => {
  const { shown } = openPage()
  const [form, other] = [useRunning(), useRunning()]
  const say =
    (type: NotificationType, message: string, isAboutMoney = false) =>
    async () =>
      void showNotification({ type, message, isAboutMoney })
  await form.run(say('warning', 'Check your balance', true))
  await shown()
  await other.run(say('error', 'Wrong password'))
  await shown(1)
  showNotification({ type: 'info', message: 'News' })
  expect(await shown(1)).toEqual(['Check your balance', 'News', 'Wrong password'])
  await other.run(say('success', 'Changed'))
  expect(await shown(1)).toEqual(['Check your balance', 'Changed', 'News'])
  expect(await shown(60_000)).toEqual(['Check your balance'])
  await form.run(async () => {})
  expect(await shown()).toEqual([])
})

test('what has failed or is in doubt goes when another form is sent; successes stay, and what no form has brought', async () => {
  const { shown } = openPage()
  showNotification({ type: 'warning', message: 'A payment is open', isAboutMoney: true })
  await useRunning().run(async () => {
    showNotification({ type: 'success', message: 'Added' })
    showNotification({ type: 'error', message: 'Refused' })
    showNotification({ type: 'error', message: 'Unsure', isAboutMoney: true })
  })
  await shown(1)
  await useRunning().run(async () => {})
  expect(await shown(1)).toEqual(['Unsure', 'A payment is open', 'Refused', 'Added'])
  await useRunning({ freezes: 'form' }).run(async () => {})
  expect(await shown(1)).toEqual(['A payment is open', 'Added'])
})

test('a form above an order that still runs takes away only what it has said itself', async () => {
  const { shown } = openPage()
  const form = useRunning({ freezes: 'form' })
  await useRunning({ freezes: 'all' }).run(async () => {
    showNotification({ type: 'warning', message: 'Money is short' })
    await form.run(async () => void showNotification({ type: 'error', message: 'The card was refused' }))
    expect(await shown(1)).toEqual(['The card was refused', 'Money is short'])
    await form.run(async () => {})
    expect(await shown(1)).toEqual(['Money is short'])
  })
})

test('a reset takes everything away, also what is on the screen', async () => {
  const { shown } = openPage()
  showNotification({ type: 'eternal-error', message: 'one' })
  showNotification({ type: 'eternal-error', message: 'two' })
  expect(await shown()).toEqual(['one'])
  resetNotifications()
  expect(await shown(1000)).toEqual([])
})
