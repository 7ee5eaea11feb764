import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { allBuilt } from '../browser/turns'
import LongList from './LongList.vue'

test('a list that grows row by row loses none of them when its place is measured meanwhile', async () => {
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 100)) // every row takes a task
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((draw) => (queueMicrotask(() => draw(0)), 0))
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(40)
  vi.spyOn(window, 'getComputedStyle').mockReturnValue({ height: '40px' } as CSSStyleDeclaration)
  const page = document.createElement('div')
  let removed = 0
  const count = (changes: MutationRecord[]) => changes.forEach(({ removedNodes }) => (removed += removedNodes.length))
  new MutationObserver(count).observe(page, { childList: true, subtree: true })
  const rows = Array.from({ length: 100 }, (_, id) => id)
  createApp(LongList as never, { rows, rowKey: String }).mount(page)

  await allBuilt()
  expect(page.querySelectorAll('li').length).toBeGreaterThan(20)
  expect(removed).toBe(0)
})
