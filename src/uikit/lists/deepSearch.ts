import { computed, shallowRef, toRaw, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { toSearchText } from '@/core/text/search'

interface SearchKey {
  /** "object" where there are `keys`, else "string". */
  type?: 'string' | 'number' | 'object' | 'array'
  /** How a text or number must match; "fuzzy": the typed letters occur in this order. */
  strategy?: 'exact' | 'starts_with' | 'fuzzy'
  /** Fields of the nested record, or of each element of the array. */
  keys?: SearchKeys
}
/** The fields of a record that take part in the search. */
export type SearchKeys = Record<string, SearchKey>

interface PrefixOptions {
  /** Shorter searches find nothing through "starts_with" fields. */
  minPrefixLength?: number
  maxPrefixResults?: number
}

/** Field names and array positions from a record to one of its values. */
type Path = (string | number)[]
interface Hit {
  item: number
  path: Path
}
interface TrieNode {
  hits: Hit[]
  next: Map<string, TrieNode>
}
type Fields = Record<string, unknown>

const typeOf = (key: SearchKey) => key.type ?? (key.keys ? 'object' : 'string')
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null

function checkKeys(keys: SearchKeys, path = 'root') {
  for (const [name, key] of Object.entries(keys)) {
    const type = typeOf(key)
    const place = `${path}.${name}`
    if (key.strategy && (type === 'object' || type === 'array'))
      throw new TypeError(`[useDeepSearch] strategy not allowed on type "${type}" at "${place}"`)
    if (key.keys) checkKeys(key.keys, place)
  }
}

/** Every value of a record that can be searched, by `toSearchText`. */
function* searchableTexts(record: unknown, keys: SearchKeys, path: Path = []): Generator<[SearchKey, string, Path]> {
  if (!isRecord(record)) return
  for (const [name, key] of Object.entries(keys)) {
    const type = typeOf(key)
    const value = record[name]
    const place = [...path, name]
    if (type === 'object') yield* searchableTexts(value, key.keys ?? {}, place)
    else if (type !== 'array') {
      if (value != null) yield [key, toSearchText(String(value)), place]
    } else if (Array.isArray(value))
      for (const [position, element] of value.entries())
        yield* searchableTexts(element, key.keys ?? {}, [...place, position])
  }
}

/** The letters of `query` occur in `text` in their order, others may stand between them. */
function isSubsequence(query: string, text: string) {
  let from = 0
  for (const letter of query) {
    const found = text.indexOf(letter, from)
    if (found < 0) return false
    from = found + letter.length
  }
  return true
}

function createIndex(
  items: unknown[],
  keys: SearchKeys,
  { minPrefixLength = 1, maxPrefixResults = Infinity }: PrefixOptions,
) {
  const exact = new Map<string, Hit[]>()
  const prefixes: TrieNode = { hits: [], next: new Map() }
  const fuzzy: { text: string; hit: Hit }[] = []
  const fuzzyResults = new Map<string, Hit[]>()

  function addExact(text: string, hit: Hit) {
    const present = exact.get(text)
    if (present) present.push(hit)
    else exact.set(text, [hit])
  }

  function addPrefixes(text: string, hit: Hit) {
    let node = prefixes
    for (const letter of text) {
      let next = node.next.get(letter)
      if (!next) node.next.set(letter, (next = { hits: [], next: new Map() }))
      node = next
    }
    node.hits.push(hit)
  }

  for (const [item, record] of items.entries())
    for (const [{ strategy }, text, path] of searchableTexts(record, keys)) {
      const hit = { item, path }
      if (strategy === 'exact') addExact(text, hit)
      else if (strategy === 'starts_with') addPrefixes(text, hit)
      else fuzzy.push({ text, hit })
    }

  function findPrefixes(query: string) {
    if (query.length < minPrefixLength) return []
    let start: TrieNode | undefined = prefixes
    for (const letter of query) start = start?.next.get(letter)
    const hits: Hit[] = []
    for (const stack = start ? [start] : []; stack.length && hits.length < maxPrefixResults;) {
      const node = stack.pop()!
      hits.push(...node.hits)
      stack.push(...node.next.values())
    }
    return hits.slice(0, maxPrefixResults)
  }

  function findFuzzy(query: string) {
    let hits = fuzzyResults.get(query)
    if (!hits)
      fuzzyResults.set(query, (hits = fuzzy.filter(({ text }) => isSubsequence(query, text)).map(({ hit }) => hit)))
    return hits
  }

  return (query: string) => [...(exact.get(query) ?? []), ...findPrefixes(query), ...findFuzzy(query)]
}

/** The matched places of one record. */
type MatchTree = Map<string | number, MatchTree>

/** A copy whose arrays hold only the elements in which something matched; where nothing did, they stay whole. */
function keepMatches(record: Fields, keys: SearchKeys, matches: MatchTree): Fields {
  const copy = { ...record }
  for (const [name, below] of matches) {
    const value = record[name]
    const nested = keys[name].keys ?? {}
    if (Array.isArray(value))
      copy[name] = value.flatMap((element, position) => {
        const inside = below.get(position)
        return inside ? [keepMatches(element, nested, inside)] : []
      })
    else if (isRecord(value)) copy[name] = keepMatches(value, nested, below)
  }
  return copy
}

/**
 * Filters nested records by a typed text. The index is built once for each list that `items` gives, not for changes inside
 * that list.
 */
export function useDeepSearch<Item extends object>(
  search: MaybeRefOrGetter<unknown>,
  items: MaybeRefOrGetter<Item[] | null | undefined>,
  { keys }: { keys: SearchKeys },
  options: PrefixOptions = {},
) {
  checkKeys(keys)
  const listOf = (source: unknown) => (Array.isArray(source) ? (source as Item[]) : [])
  const index = shallowRef({ items: [] as Item[], find: (_query: string): Hit[] => [] })
  watch(
    () => toValue(items),
    (source) => {
      const list = listOf(source)
      index.value = { items: [...list], find: createIndex(toRaw(list), keys, options) }
    },
    { immediate: true, flush: 'sync' },
  )

  return computed<Item[]>(() => {
    const query = toSearchText(String(toValue(search) ?? '')).trim()
    if (!query) return [...listOf(toValue(items))]
    const found = new Map<number, MatchTree>()
    for (const { item, path } of index.value.find(query)) {
      if (!found.has(item)) found.set(item, new Map())
      let branch = found.get(item)!
      for (const part of path) {
        if (!branch.has(part)) branch.set(part, new Map())
        branch = branch.get(part)!
      }
    }
    return [...found].map(([item, matches]) => keepMatches(index.value.items[item] as Fields, keys, matches) as Item)
  })
}
