import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RouteLocationNormalized, RouteLocationNormalizedLoaded } from 'vue-router'
import { scrollBehavior } from './scrollBehavior'

const old = { left: 0, top: 3000 }
const route = (path: string) => ({ path, matched: [], hash: '' }) as unknown as RouteLocationNormalizedLoaded
const goBack = (place = old) => scrollBehavior(route('/sites') as RouteLocationNormalized, route('/support'), place)

let length = 0
beforeEach(() => {
  vi.useFakeTimers()
  length = 1000
  vi.spyOn(document.documentElement, 'scrollHeight', 'get').mockImplementation(() => length)
  document.documentElement.dataset.appReady = ''
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function grow() {
  for (length = 2000; length < 5000; length += 1000) await vi.advanceTimersByTimeAsync(2000)
}

test('the way back waits for a page that a phone builds slowly', async () => {
  const place = goBack()
  await grow()
  expect(await place).toEqual(old)
})

test('who scrolls meanwhile is not taken away from there', async () => {
  const place = goBack()
  window.dispatchEvent(new Event('wheel'))
  await grow()
  expect(await place).toBe(false)
})

test("the way back to a page's end waits for nothing: a phone's place there is a part of a pixel beyond", async () => {
  const end = { left: 0, top: length + 0.7 }
  expect(await goBack(end)).toEqual(end)
})
