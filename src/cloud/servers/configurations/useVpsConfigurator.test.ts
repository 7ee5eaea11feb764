import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { fakeBackend } from '@/session/fakeBackend'
import { showNotification } from '@/uikit/feedback/notifications'
import { useVpsConfigurator } from './useVpsConfigurator'

vi.mock('@/uikit/feedback/notifications')

const path = '/v1/vps/configurator/calculation'
const scale = (step: number, least = step) => ({
  step,
  range: { min: step, max: 64 * step },
  available_range: { min: least },
})
const settings = { cpu_settings: scale(1), memory_settings: scale(1024), disk_settings: scale(1024, 20_480) }
const sizes = (cpu_count: number, memory = 2048, disk_size = 20_480) => ({ cpu_count, memory, disk_size })
const sold = (params: object) => ({ success: { params, settings, price_day: 20 } })

let backend: Awaited<ReturnType<typeof fakeBackend>>
let calculator: ReturnType<typeof useVpsConfigurator>
const handled = vi.spyOn(GlobalErrorHandler, 'handleError').mockImplementation(async () => {})
const settled = () => vi.waitFor(() => expect(calculator.isLoading.value).toBe(false))

beforeEach(async () => {
  backend = await fakeBackend({ [path]: sold(sizes(1)) })
  calculator = useVpsConfigurator()
  calculator.isAvailable.value = true
  calculator.setProps({ regionId: 'ru1', group: 'normal_cpu' })
  calculator.updateParams(sizes(1), { immediate: true, silent: true })
  await settled()
  vi.clearAllMocks()
})
afterEach(() => vi.useRealTimers())

test('three moves of a slider are one request, and nothing is said', async () => {
  backend.answers[path] = sold(sizes(4))
  vi.useFakeTimers()
  for (const cores of [2, 3, 4]) {
    calculator.updateParams(sizes(cores))
    await vi.advanceTimersByTimeAsync(100)
  }
  expect([calculator.isLoading.value, backend.count(path)]).toEqual([true, 1])
  await settled()
  expect(backend.count(path)).toBe(2)
  expect(calculator.configuration.value).toMatchObject({ id: 'vps-configurator', region: 'ru1', cpu_count: 4 })
  expect(showNotification).not.toHaveBeenCalled()
  expect(handled).not.toHaveBeenCalled()
})

test('the reply to an earlier move changes nothing, also when the slider comes back to it', async () => {
  const held: ((reply: object) => void)[] = []
  backend.answers[path] = () => new Promise((resolve) => held.push(resolve))
  for (const cores of [2, 3]) {
    calculator.updateParams(sizes(cores), { immediate: true })
    await vi.waitFor(() => expect(held).toHaveLength(cores - 1))
  }
  backend.answers[path] = sold(sizes(2))
  calculator.updateParams(sizes(2), { immediate: true })
  held.forEach((answer, index) => answer(sold(sizes(index + 2))))
  await settled()
  expect(calculator.configuration.value?.cpu_count).toBe(2)
  expect(handled).not.toHaveBeenCalled()
})

test.each([
  ['more memory for more cores', sizes(8), sizes(8, 8192), 1],
  ['a disk raised to the minimum that the slider showed', sizes(1, 2048, 1024), sizes(1), 0],
])('%s', async (_, asked, given, notices) => {
  backend.answers[path] = sold(given)
  calculator.updateParams(asked, { immediate: true })
  await settled()
  expect(calculator.params.value).toEqual(given)
  expect(showNotification).toHaveBeenCalledTimes(notices)
})

test.each([
  ['TEMPORARILY_UNAVAILABLE', false, undefined, 0],
  ['OTHER', true, sizes(1), 1],
])('the refusal %s', async (code, isAvailable, params, reports) => {
  backend.answers[path] = { error: { code } }
  calculator.updateParams(sizes(5), { immediate: true })
  await settled()
  expect([calculator.isAvailable.value, calculator.params.value]).toEqual([isAvailable, params])
  expect(handled).toHaveBeenCalledTimes(reports)
})
