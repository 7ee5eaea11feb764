/** How the registry service filters, sorts and pages. Its language is not that of the other cloud lists. */
import type { PageRequest } from '@/service-definitions/registry.v1'

export const SIM_PAGE_LIMIT_REGISTRIES = 100
export const SIM_PAGE_LIMIT_CONTENT = 50
const SIM_DEFAULT_PAGE_LIMIT = 20

type ValueFunctions<Entry> = Partial<Record<string, (entry: Entry) => string>>

/**
 * A value function goes before the field itself, and an absent field reads as empty text.
 */
const textOf = <Entry>(entry: Entry, field: string, values: ValueFunctions<Entry> = {}) =>
  values[field]?.(entry) ?? String((entry as Record<string, unknown>)[field] ?? '')

function decode(value: string) {
  try {
    return String(JSON.parse(value)).toLowerCase()
  } catch {
    // A string such as "\q" fits the pattern of a term but is not valid JSON; undefined then makes
    // the whole filter invalid.
    return undefined
  }
}

/** Nothing for a filter that is invalid. Terms joined by OR, or by nothing, form a group; all groups must hold. */
export function compileFilter<Entry>(filter = '', fields: string[], values?: ValueFunctions<Entry>) {
  const text = filter.trim()
  const terms = [...text.matchAll(/(\w+)\s*([:=])\s*("(?:[^"\\]|\\.)*"|true|false)\s*(?:(AND|OR)\s+)?/gy)]
  // The sticky matches stop at the first thing that is no term. If they don't cover the whole
  // text, something is left over, such as a bracket or a closing AND.
  if (terms.map(([whole]) => whole).join('') !== text) return undefined

  const groups: ((entry: Entry) => boolean)[][] = [[]]
  for (const [, field, sign, written, joint] of terms) {
    const value = decode(written)
    if (!fields.includes(field) || value === undefined) return undefined
    groups.at(-1)!.push((entry) => {
      const own = textOf(entry, field, values).toLowerCase()
      return sign === ':' ? own.includes(value) : own === value
    })
    // Only AND opens a new group: pinned=true OR pinned=false AND size="900" becomes two groups,
    // the first with two terms.
    if (joint === 'AND') groups.push([])
  }
  // An empty group holds, so an empty filter lets everything through.
  return (entry: Entry) => groups.every((group) => !group.length || group.some((holds) => holds(entry)))
}

export interface ListSettings<Entry> {
  fields: string[]
  values?: ValueFunctions<Entry>
  sortKeys: string[]
  defaultSort: string
  largestPage: number
}

/**
 * Numeric comparison puts "900" before "1000", though sizes are strings.
 */
const { compare } = new Intl.Collator(undefined, { numeric: true })

export function paginateList<Entry>(entries: Entry[], request: PageRequest, list: ListSettings<Entry>) {
  // Absent or empty values take the defaults, but the string "0" is kept, so a limit of "0" is
  // refused below.
  const [offset, limit] = [Number(request.offset || 0), Number(request.limit || SIM_DEFAULT_PAGE_LIMIT)]
  if (![offset, limit].every(Number.isInteger) || offset < 0 || limit < 1 || limit > list.largestPage)
    return 'INVALID_PAGINATION'
  const passes = compileFilter(request.filter, list.fields, list.values)
  if (!passes) return 'INVALID_FILTER'
  const sort = request.sort || list.defaultSort
  const [key, direction = 'asc'] = sort.trim().split(/\s+/)
  if (!list.sortKeys.includes(key) || !['asc', 'desc'].includes(direction)) return 'INVALID_SORT'

  const sign = direction === 'desc' ? -1 : 1
  // filter gives a new array, so sorting leaves the caller's entries in their order.
  const found = entries.filter(passes).sort((a, b) => sign * compare(textOf(a, key), textOf(b, key)))
  return {
    items: found.slice(offset, offset + limit),
    total: String(found.length),
    offset: String(offset),
    limit: String(limit),
    sort,
    filter: request.filter ?? '',
  }
}
