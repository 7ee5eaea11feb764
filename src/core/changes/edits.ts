/** Puts into the newest record what somebody has edited in an older one. */
export type Edit<Data> = (newest: Data) => Data

type Fields = Record<string, unknown>
const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const fieldsOf = (...records: Fields[]) => [...new Set(records.flatMap(Object.keys))]

/** Compares contents. The order of fields means nothing, and a missing one is the same as an undefined one. */
export function isSame(one: unknown, other: unknown): boolean {
  if (!isObject(one) || !isObject(other)) return Object.is(one, other)
  return (
    Array.isArray(one) === Array.isArray(other) && fieldsOf(one, other).every((name) => isSame(one[name], other[name]))
  )
}

/** Tells the rows of a list apart: by their `id`, else by all that they hold. */
const idOf = (row: unknown) => (isObject(row) && row.id) || JSON.stringify(row)

const isBlank = (value: unknown): boolean => (isObject(value) ? Object.values(value).every(isBlank) : !value)
/**
 * `newest` has nothing of what was `shown`: all rows were replaced, or a service has answered with nothing. Records without an
 * `id` can't be told from changed ones: they count as gone once none is left.
 */
export function isAllGone(shown: unknown, newest: unknown) {
  if (isBlank(shown) || isBlank(newest)) return !isBlank(shown)
  if (!Array.isArray(shown) || !Array.isArray(newest)) return false
  return shown.every((row) => (!isObject(row) || row.id) && !newest.some((other) => idOf(other) === idOf(row)))
}

/**
 * What was edited between the record that an editor has `shown` and what it holds `now`, down to nested fields and to
 * single rows of a list. What others have changed meanwhile stays.
 */
export function editOf<Data>(shown: Data, now: Data, keyOf: (row: never) => unknown = idOf): Edit<Data> {
  // Copies: the form may go on being edited.
  const [before, after] = JSON.parse(JSON.stringify([shown, now])) as [Data, Data]
  const identify = keyOf as (row: unknown) => unknown

  function merge(newest: unknown, from: unknown, to: unknown): unknown {
    if (isSame(from, to)) return newest
    if (isSame(newest, from) || !isObject(newest) || !isObject(to)) return to
    if (Array.isArray(newest) && Array.isArray(to)) return mergeRows(newest, Array.isArray(from) ? from : [], to)
    const known = isObject(from) ? from : {}
    return Object.fromEntries(fieldsOf(newest, to).map((name) => [name, merge(newest[name], known[name], to[name])]))
  }

  function mergeRows(newest: unknown[], from: unknown[], to: unknown[]) {
    const find = (rows: unknown[], row: unknown) => rows.find((other) => identify(other) === identify(row))
    const kept = newest.filter((row) => find(to, row) !== undefined || find(from, row) === undefined)
    // A row that somebody else has removed comes back only if it was edited here.
    const added = to.filter((row) => find(newest, row) === undefined && !isSame(find(from, row), row))
    return [...kept.map((row) => merge(row, find(from, row), find(to, row))), ...added]
  }

  return (newest) => merge(newest, before, after) as Data
}
