import { expect, test, vi } from 'vitest'
import { saveTextFile } from './downloads'

test('of several files none follows the last one so closely that Safari would drop that', async () => {
  vi.useFakeTimers()
  URL.createObjectURL = () => 'blob:file'
  const saved: [string, number][] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push([this.download, Date.now()])
  })
  const all = Promise.all(['a', 'b', 'c'].map((name) => saveTextFile(name, name)))
  await vi.advanceTimersByTimeAsync(2000)
  await all
  expect(saved.map(([name]) => name)).toEqual(['a', 'b', 'c'])
  const times = saved.map(([, time]) => time)
  expect(Math.min(times[1]! - times[0]!, times[2]! - times[1]!)).toBeGreaterThanOrEqual(300)
})
