import { expect, test } from 'vitest'
import { serverFilter } from './useServerList'

const known = [
  { id: 'ru1', short_name: 'RU' },
  { id: 'kz1', short_name: 'KZ' },
]

test.each([
  ['', [], ''],
  ['ru', [], 'display_name:"ru" OR ip:"ru" OR region.id="ru1"'],
  ['2001:db8::1', [], 'display_name:"2001:db8::1" OR ip:"2001:db8::"'],
  ['a"', ['ru1', 'kz1'], '(display_name:"a\\"" OR ip:"a\\"") AND (region.id="ru1" OR region.id="kz1")'],
])('the search for "%s" in the regions %j', (search, regions, filter) => {
  expect(serverFilter({ search, regions }, known)).toBe(filter)
})
