import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { useLivePrice } from './useLivePrice'

afterEach(() => void vi.useRealTimers())

test('quick changes make one request, a late answer is ignored, and a failure leaves no price', async () => {
  vi.useFakeTimers()
  const cpu = ref(1)
  const asked: { resolve(price: number): void; reject(error: Error): void }[] = []
  const calculate = () => new Promise<number>((resolve, reject) => asked.push({ resolve, reject }))
  const { price, calculating } = effectScope().run(() => useLivePrice(() => cpu.value, calculate))!
  const after = (time: number) => vi.advanceTimersByTimeAsync(time).then(() => [price.value, calculating.value])

  for (cpu.value of [2, 3, 4]) await after(500)
  asked[0].resolve(10)
  expect(await after(100)).toEqual([undefined, true])
  expect(asked).toHaveLength(2)
  asked[1].resolve(40)
  expect(await after(0)).toEqual([40, false])

  cpu.value = 5
  await after(600)
  asked[2].reject(new Error('down'))
  expect(await after(0)).toEqual([undefined, false])
})
