import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import SentCode from './SentCode.vue'

afterEach(() => void vi.useRealTimers())

test.each([
  ['sent: the wait begins anew', async () => {}, false],
  ['not sent: the link is back at once', () => Promise.reject(new Error()), true],
])('another code is %s', async (_, resend, isOffered) => {
  vi.useFakeTimers()
  const errorHandler = vi.fn()
  const block = mount(SentCode, {
    props: { modelValue: '', length: 4, label: 'Code', timerText: 'Again in', resendText: 'Again', resend },
    global: { config: { errorHandler } },
  })
  await vi.advanceTimersByTimeAsync(20_000)
  await block.get('button').trigger('click')
  await flushPromises()
  expect([block.find('button').exists(), errorHandler.mock.calls.length > 0]).toEqual([isOffered, isOffered])
})
