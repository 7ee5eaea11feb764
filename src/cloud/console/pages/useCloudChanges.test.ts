import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { sleep } from '@/uikit/utilities'
import { useCoalescedReload } from './useCloudChanges'

test('five calls make one reload, those during it one more, and none follows the screen’s end', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const load = vi.fn(() => sleep(1000))
  const screen = effectScope()
  const reload = screen.run(() => useCoalescedReload(load))!
  const callFiveTimes = () => Array.from({ length: 5 }, reload)

  callFiveTimes()
  await vi.advanceTimersByTimeAsync(500)
  callFiveTimes()
  await vi.advanceTimersByTimeAsync(500)
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(500)
  callFiveTimes()
  screen.stop()
  await vi.runAllTimersAsync()
  expect(load).toHaveBeenCalledTimes(2)
})
