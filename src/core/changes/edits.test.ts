import { expect, test } from 'vitest'
import { editOf } from './edits'

const record = {
  name: 'http',
  check: { enabled: true, seconds: 10, port: undefined as number | undefined },
  rules: [
    { id: 1, limit: 80 },
    { id: 2, limit: 90 },
  ],
  names: ['a', 'b'],
}
type Group = typeof record
const changed = (change: (group: Group) => void) => {
  const copy = structuredClone(record)
  change(copy)
  return copy
}

test.each<[string, (group: Group) => void, (group: Group) => void]>([
  ['a field', (here) => (here.name = 'web'), (there) => (there.names = [])],
  ['a nested field', (here) => (here.check.seconds = 5), (there) => (there.check.enabled = false)],
  ['an added row', (here) => here.names.push('c'), (there) => there.names.splice(0, 1)],
  ['a removed row', (here) => here.rules.splice(0, 1), (there) => (there.rules.at(-1)!.limit = 95)],
  ['a row', (here) => (here.rules[0]!.limit = 70), (there) => there.rules.push({ id: 3, limit: 50 })],
  ['the order of rows', (here) => here.names.reverse(), (there) => (there.name = 'web')],
])('%s that was edited here goes into what has changed elsewhere', (_, here, there) => {
  const both = changed((group) => (there(group), here(group)))
  expect(editOf(record, changed(here))(changed(there))).toEqual(both)
  expect(
    editOf(
      record,
      changed(() => {}),
    )(changed(there)),
  ).toEqual(changed(there))
})

test('a row that has gone elsewhere stays away, unless it was edited here', () => {
  const without = changed((group) => group.rules.splice(0, 1))
  expect(
    editOf(
      record,
      changed((group) => (group.name = 'web')),
    )(without).rules,
  ).toEqual(without.rules)
  const edited = changed((group) => (group.rules[0]!.limit = 70))
  expect(editOf(record, edited)(without).rules).toEqual([record.rules[1], edited.rules[0]])
})
