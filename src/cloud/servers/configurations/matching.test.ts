import { expect, test } from 'vitest'
import { firstFitting, isSameConfiguration, needOfSoftware, offeredConfigurations } from './matching'

const sized = (cpu_count: number, memory: number, disk_size: number) => ({ cpu_count, memory, disk_size })
const offered = [sized(1, 1, 10), sized(4, 4, 40), sized(2, 2, 20)]

test.each([
  ['an equal one goes before a larger one', sized(2, 2, 20), true, offered[2]],
  ['else the first that is large enough', sized(2, 2, 15), true, offered[1]],
  ['none is large enough', sized(8, 2, 20), true, undefined],
  ['unavailable software fits nothing', sized(1, 1, 10), false, undefined],
])('%s', (_, requirements, is_available, expected) => {
  expect(firstFitting(offered, needOfSoftware({ requirements, is_available }))).toBe(expected)
})

test('a need that names only the disk tests only the disk', () => {
  expect(firstFitting(offered, { disk_size: 20 })).toBe(offered[2])
})

test('what is on sale in the region and group is offered, the smallest first', () => {
  const all = offered.map((sizes) => ({ ...sizes, region: 'ru1', group: 'a', available: true }))
  const others = [{ region: 'kz1' }, { group: 'b' }, { available: false }].map((other) => ({ ...all[0], ...other }))
  expect(offeredConfigurations([...all, ...others], 'ru1', 'a')).toEqual([all[0], all[2], all[1]])
})

test.each([
  ['a plan that replaces an archived one of its size is another one', false, false],
  ['sizes that were chosen freely are the same', true, true],
])('%s', (_, configurable, expected) => {
  const [old, wanted] = ['old', 'new'].map((id) => ({ ...sized(2, 2, 20), id, configurable }))
  expect(isSameConfiguration(old, wanted)).toBe(expected)
})
