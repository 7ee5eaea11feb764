import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import ResendTimer from './ResendTimer.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const open = (props = {}) =>
  mount(ResendTimer, {
    props: { time: 20, btnText: 'Ещё раз', timerText: 'Можно через: ', ...props },
  })

test('counts down to the link, also in a tab whose timers come late', async () => {
  const timer = open()
  expect(timer.text()).toBe('Можно через: 20 сек.')
  await vi.advanceTimersByTimeAsync(1000)
  expect(timer.text()).toBe('Можно через: 19 сек.')

  const clocks = vi.getTimerCount()
  timer.vm.start()
  expect(vi.getTimerCount()).toBe(clocks)
  await vi.advanceTimersByTimeAsync(1000)
  expect(timer.text()).toBe('Можно через: 19 сек.')

  vi.setSystemTime(Date.now() + 60_000)
  await vi.advanceTimersByTimeAsync(1000)
  await timer.get('button').trigger('click')
  expect(timer.emitted('btn-click')).toHaveLength(1)
  await timer.setProps({ btnIsDisabled: true })
  await timer.get('button').trigger('click')
  expect(timer.emitted('btn-click')).toHaveLength(1)
})

test('offers the link at once when stopped or without a time, and leaves no timer behind', async () => {
  expect(open({ time: 0 }).find('button').exists()).toBe(true)
  const clocks = vi.getTimerCount()
  const timer = open()
  timer.vm.stop()
  await nextTick()
  expect(timer.find('button').exists()).toBe(true)
  timer.vm.start()
  timer.unmount()
  expect(vi.getTimerCount()).toBe(clocks)
})
