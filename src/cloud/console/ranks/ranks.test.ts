import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { useRequestQueue } from '@/core/async/requestQueue'
import { useDisplayRank } from './displayRank'
import { useSortableList } from './useSortableList'

test('ranks compare by code unit, and what has none comes first', () => {
  const { comparator, maxRank } = useDisplayRank()
  expect([maxRank, 'a', '1', 'Z', '0a', ''].sort(comparator)).toEqual(['', '0a', '1', 'Z', 'a', maxRank])
})

test('queued requests run one at a time, also behind one that fails', async () => {
  const { addRequest } = useRequestQueue()
  let fail!: (error: Error) => void
  const second = vi.fn(async () => 'sent')
  const first = addRequest(() => new Promise((_, reject) => (fail = reject)))
  const behind = addRequest(second)
  await nextTick()
  expect(second).not.toHaveBeenCalled()
  fail(new Error('lost'))
  await expect(first).rejects.toThrow('lost')
  expect(await behind).toBe('sent')
})

test.each([
  ['append', 'c!a!d!'],
  ['prepend', 'd!c!a!'],
] as const)("a sortable list keeps the customer's order when its source changes (%s)", async (mergeStrategy, shown) => {
  const rows = (ids: string, mark = '') => [...ids].map((id) => ({ id, name: id + mark }))
  const source = ref(rows('abc'))
  const drops: string[] = []
  const list = useSortableList(source, (...drop) => drops.push(drop.map((row) => row?.id ?? '-').join('')), {
    mergeStrategy,
  })
  for (let press = 0; press < 3; press++) list.moveBy(source.value[2], -1)
  expect(drops).toEqual(['cab', 'c-a'])

  source.value = rows('adc', '!')
  await nextTick()
  expect(list.items.value.map(({ name }) => name).join('')).toBe(shown)
})
