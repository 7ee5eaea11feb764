import { expect, test } from 'vitest'
import { editOf } from '@/core/changes/edits'
import { stepsOf } from './autoscaling'
import { areValid, faultsAt, identityOf, labelKind, summaryOf, taintKind, type NodeEntry } from './nodeEntries'

const labels = labelKind((key) => key === 'kubernetes.io/hostname')

test('a label key is a name with an optional prefix', () => {
  const passes = (key: string) => areValid(labels, [{ key }])
  expect(['app', 'team.local/app', 'a.b-c/x_y.z', 'A'].filter((key) => !passes(key))).toEqual([])
  expect(['Team.local/app', '/app', 'app/', 'a/b/c', '-app', 'app-', 'a..b/c'].filter(passes)).toEqual([])
})

const taint = { key: 'gpu', effect: 'NO_EXECUTE' } as const
test.each<[string, NodeEntry[], object]>([
  ['labels', [{ value: 'x' }], { key: 'Ключ обязателен, если значение указано' }],
  ['labels', [{ key: 'a' }, { key: 'a' }], { key: 'Такой ключ уже добавлен' }],
  ['labels', [{ key: 'kubernetes.io/hostname' }], { key: 'Данный ключ не разрешен' }],
  ['labels', [{ key: 'a', value: 'b/c' }], { value: expect.stringContaining('корректный label') }],
  ['taints', [{}], {}],
  ['taints', [{ value: 'x' }], { key: 'Ключ обязателен', effect: 'Эффект обязателен' }],
  ['taints', [{ key: 'a' }, taint], { key: 'Ключ и эффект обязательны', effect: 'Эффект обязателен' }],
  ['taints', [taint, { ...taint, effect: 'NO_SCHEDULE' }], {}],
  ['taints', [taint, taint], { key: 'Такая комбинация уже добавлена', effect: 'Такая комбинация уже добавлена' }],
  ['taints', [{ ...taint, key: 'a\\b' }], { key: expect.stringContaining('корректный key') }],
])('the first of the %s %j', (kind, rows, faults) =>
  expect(faultsAt(kind === 'labels' ? labels : taintKind(), rows, 0)).toEqual(faults),
)

test('the summary names four entries and counts the rest', () => {
  const entries = [{ ...taint, value: 'a100' }, ...[...'abcde'].map((key) => ({ key }))]
  expect(summaryOf(entries)).toBe('gpu=a100:NO_EXECUTE, a, b, c, еще (2)')
})

test.each([
  ['increaseMin', [1, 2], [2, 3]],
  ['increaseMin', [9, 9], [9, 9]],
  ['decreaseMax', [1, 1], [1, 1]],
  ['decreaseMax', [2, 2], [2, 2]],
  ['decreaseMax', [3, 4], [2, 3]],
  ['increaseMax', [1, 10], [1, 10]],
] as const)('%s of %j gives %j, within 1 to 10', (step, [min_nodes, max_nodes], after) =>
  expect(Object.values(stepsOf({ min_nodes, max_nodes }, 10)[step])).toEqual(after),
)

test.each([
  // the list at the dialog's opening, as edited, as stored meanwhile, as sent
  ['a=1', 'a=2', 'a=1 b=1', 'a=2 b=1'],
  ['a=1 b=1', 'a=2 b=1', 'a=1', 'a=2'],
  ['a=1 b=1', 'a=1', 'a=3 b=3', 'a=3'],
  ['a=1', 'a=1 b=2', 'b=3', 'b=2'],
  [
    'a=1:NO_EXECUTE',
    'a=1:NO_SCHEDULE',
    'a=1:NO_EXECUTE a=2:PREFER_NO_SCHEDULE',
    'a=2:PREFER_NO_SCHEDULE a=1:NO_SCHEDULE',
  ],
])('the edit of %s to %s is made on %s', (from, to, newest, sent) => {
  const list = (text: string) =>
    text.split(' ').map((entry) => {
      const [key, value, effect] = entry.split(/[=:]/)
      return { key, value, effect } as NodeEntry
    })
  expect(editOf(list(from), list(to), identityOf)(list(newest))).toEqual(list(sent))
})
