/** The filters, sorts and pages of every cloud list. Strict: what it doesn't understand is answered with 400. */
import type { Call } from '../server/implement'

/** What a list can be filtered and sorted by. Where a field gives a list, any of its entries may match. */
export type Fields<Item> = Record<string, (item: Item) => unknown>

/** Fields that stand in the record under their own, perhaps dotted, names. */
export const ownFields = (...keys: string[]): Fields<object> =>
  Object.fromEntries(
    keys.map((key) => [
      key,
      (item: object) => key.split('.').reduce<unknown>((part, name) => (part as Record<string, unknown>)?.[name], item),
    ]),
  )

class ListError extends Error {}

function fieldOf<Item>(fields: Fields<Item>, key: string) {
  if (!Object.hasOwn(fields, key)) throw new ListError(`Unknown field "${key}"`)
  return fields[key]
}

type Value = string | number | boolean
/** An absent field counts as the empty value of the kind that is asked for. */
const isEqual = (actual: unknown, value: Value) => (actual === undefined ? !value : actual === value)
const comparisons: Record<string, (actual: unknown[], value: Value) => boolean> = {
  '=': (actual, value) => actual.some((entry) => isEqual(entry, value)),
  '!=': (actual, value) => !actual.some((entry) => isEqual(entry, value)),
  ':': (actual, value) => actual.some((entry) => `${entry ?? ''}`.toLowerCase().includes(`${value}`.toLowerCase())),
  '>=': (actual, value) => actual.some((entry) => Number(entry) >= Number(value)),
  '<=': (actual, value) => actual.some((entry) => Number(entry) <= Number(value)),
}
const comparison = /^([\w.]+)(!=|>=|<=|=|:)("(?:[^"\\]|\\["\\/bfnrt]|\\u[\da-fA-F]{4})*"|true|false|\d+)/

/** AND binds closer than OR. */
function parseFilter<Item>(filter: string, fields: Fields<Item>) {
  type Test = (item: Item) => boolean
  let rest = filter

  function take(text: string) {
    const isNext = rest.startsWith(text)
    if (isNext) rest = rest.slice(text.length)
    return isNext
  }
  function series(word: string, next: () => Test) {
    const tests = [next()]
    while (take(word)) tests.push(next())
    return tests
  }
  function alternatives(): Test {
    const tests = series(' OR ', conditions)
    return (item) => tests.some((test) => test(item))
  }
  function conditions(): Test {
    const tests = series(' AND ', term)
    return (item) => tests.every((test) => test(item))
  }
  function term(): Test {
    if (take('(')) {
      const test = alternatives()
      if (!take(')')) throw new ListError(`")" expected at "${rest}"`)
      return test
    }
    const [whole, key, operator, literal] = comparison.exec(rest) ?? []
    if (!whole) throw new ListError(`A condition expected at "${rest}"`)
    take(whole)
    const field = fieldOf(fields, key)
    const value = JSON.parse(literal) as Value
    return (item) => comparisons[operator]([field(item)].flat(), value)
  }

  const test = alternatives()
  if (rest) throw new ListError(`Unexpected "${rest}"`)
  return test
}

/** Numbers compare as numbers, names as people expect, all else (ranks) by code unit. */
function parseSort<Item>(sort: string, fields: Fields<Item>) {
  const [, key, direction] = /^([\w.]+)(?: (asc|desc))?$/.exec(sort) ?? []
  const field = fieldOf(fields, key ?? sort)
  const value = (item: Item) => (field(item) ?? '') as string | number
  const compare = key.endsWith('name')
    ? (a: string | number, b: string | number) => String(a).localeCompare(String(b), 'en')
    : (a: string | number, b: string | number) => Number(a > b) - Number(a < b)
  return (a: Item, b: Item) => compare(value(a), value(b)) * (direction === 'desc' ? -1 : 1)
}

type ListQuery = { filter?: string; sort?: string; offset?: string; limit?: string }

/** The page that was asked for, everything without `limit`; `total` counts all that the filter finds. */
export function listOf<Item>(
  all: Item[],
  { filter, sort, offset, limit }: ListQuery,
  fields: Fields<NoInfer<Item>>,
  call: Pick<Call, 'fail'>,
) {
  try {
    const found = filter ? all.filter(parseFilter(filter, fields)) : [...all]
    if (sort) found.sort(parseSort(sort, fields))
    const start = Number(offset ?? 0)
    return { items: found.slice(start, Number(limit) ? start + Number(limit) : undefined), total: found.length }
  } catch (error) {
    if (error instanceof ListError) call.fail(400, { message: error.message })
    throw error
  }
}
