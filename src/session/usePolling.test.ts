import { afterEach, expect, test, vi } from 'vitest'
import { createApp, h, KeepAlive, ref } from 'vue'
import { createPolling, type Polling } from '@/core/async/polling'
import { useAuthStore } from './auth'
import { fakeBackend } from './fakeBackend'
import { usePolling } from './usePolling'

afterEach(() => vi.useRealTimers())
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/** A kept-alive page that asks every second; an answer takes three and counts the requests. The second one fails. */
async function openPage(until?: (count: number) => boolean) {
  await fakeBackend({})
  vi.useFakeTimers()
  const page = { isShown: ref(true), asked: 0, applied: [] as number[], polling: undefined as Polling | undefined }
  async function ask() {
    const count = ++page.asked
    await new Promise((resolve) => setTimeout(resolve, 3000))
    if (count === 2) throw new Error('down')
    return count
  }
  const Page = {
    setup() {
      page.polling = usePolling({ ask, apply: (count) => page.applied.push(count), interval: 1000, until })
      return () => h('p')
    },
  }
  const app = createApp(() => h(KeepAlive, [page.isShown.value ? h(Page) : h({ render: () => h('i') })]))
  app.mount(document.createElement('div'))
  return Object.assign(page, { close: () => app.unmount() })
}

test('one request at a time, on past a failure, until the awaited reply', async () => {
  const page = await openPage((count) => count === 3)
  await pass(3.5)
  expect(page.asked).toBe(1)
  await pass(60)
  expect([page.asked, page.applied, page.polling!.isActive]).toEqual([3, [1, 3], false])
})

test('however often it fails, it goes on, ever more rarely, until something answers again', async () => {
  await fakeBackend({})
  vi.useFakeTimers()
  let isDown = true
  const ask = vi.fn(async () => {
    if (isDown) throw new Error('down')
  })
  const polling = createPolling({ ask, interval: 3000 })
  void polling.start()
  await pass(600)
  expect(ask.mock.calls.length).toBeGreaterThan(10)
  expect(ask.mock.calls.length).toBeLessThan(20)
  isDown = false
  await pass(60)
  ask.mockClear()
  await pass(30)
  expect(ask).toHaveBeenCalledTimes(10)
  polling.stop()
})

test('who returns after a sleep or an outage waits for no timer', async () => {
  await fakeBackend({})
  vi.useFakeTimers()
  const ask = vi.fn(async () => {})
  const polling = createPolling({ ask, interval: 300_000 })
  await polling.start()
  window.dispatchEvent(new Event('focus'))
  expect(ask).toHaveBeenCalledTimes(1)

  vi.setSystemTime(Date.now() + 8 * 3_600_000)
  ask.mockRejectedValueOnce(new Error('down'))
  window.dispatchEvent(new Event('focus'))
  await pass(1)
  expect(ask).toHaveBeenCalledTimes(2)
  window.dispatchEvent(new Event('online'))
  await pass(1)
  expect(ask).toHaveBeenCalledTimes(3)
  polling.stop()
  vi.setSystemTime(Date.now() + 8 * 3_600_000)
  window.dispatchEvent(new Event('focus'))
  expect(ask).toHaveBeenCalledTimes(3)
})

test('it rests in the background, where a late reply neither writes nor sets a timer', async () => {
  const page = await openPage()
  await pass(1)
  page.isShown.value = false
  await pass(60)
  expect([page.asked, page.applied]).toEqual([1, []])
  page.isShown.value = true
  await pass(1)
  expect(page.asked).toBe(2)
})

test.each(['closed', 'switched'])('nothing follows once it is %s', async (how) => {
  const page = await openPage()
  await pass(1)
  if (how === 'switched') useAuthStore().notifyAboutSwitch()
  else {
    page.close()
    void page.polling!.start()
  }
  await pass(60)
  expect([page.asked, page.applied]).toEqual([1, []])
})
