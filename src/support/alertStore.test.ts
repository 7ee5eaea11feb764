import { afterEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useSupportAlertStore } from './alertStore'

afterEach(() => vi.useRealTimers())

test('alerts are asked for eight times in forty minutes, and a stop cancels what is on its way', async () => {
  vi.useFakeTimers()
  const path = '/v1/alert'
  const alert = [{ message: 'Работы' }]
  const backend = await fakeBackend({ [path]: { alert } })
  const store = useSupportAlertStore()
  await store.startPolling()
  expect(store.alerts).toEqual(alert)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(backend.count(path)).toBe(8)

  backend.answers[path] = {}
  const late = store.startPolling()
  store.stopPolling()
  await late
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(store.alerts).toEqual(alert)
  expect(backend.count(path)).toBe(8)
})
