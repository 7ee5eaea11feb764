import { computed, reactive, ref, watch } from 'vue'
import { toShownName } from '@/core/text/domainNames'
import { currentLocale } from '@/core/text/i18n'
import { toSearchText } from '@/core/text/search'
import { readExactly } from '../fields/pastedMarks'
import { rememberView } from './rememberedView'

export interface ListSort {
  key: string
  order: 'asc' | 'desc'
}
type Value = string | number | boolean | null | undefined

export interface List<Row> {
  /** The filter's text; the field's clear button makes it null. */
  query: string | null
  sort: ListSort | undefined
  page: number
  readonly pages: number
  /** There are more rows than fit on one page, whether or not the filter lets them through. */
  readonly isPaged: boolean
  /** How many rows the filter lets through, on all pages together. */
  readonly total: number
  /** All rows in the chosen order, whatever the filter. */
  readonly sorted: Row[]
  /** Those that the filter leaves, on all pages. */
  readonly found: Row[]
  /** What the current page shows. */
  readonly rows: Row[]
}

interface ListOptions<Row> {
  rows: () => readonly Row[]
  /** The texts of a row in which the filter field looks. */
  search?: (row: Row) => Value[]
  /** What each sort key compares: numbers by value, texts as a person would order them ("a2" before "a10"). */
  sorts?: Record<string, (row: Row) => Value>
  /** For sort keys with an order of their own. */
  comparisons?: Record<string, (a: Row, b: Row) => number>
  sort?: ListSort
  /** Without one all rows stand on one page. */
  pageSize?: number
}

/** "2026-03-09T12:00:00Z" needs no alphabet: a phone is busy for 50 ms before it knows one. */
const moment = /^\d{4}-\d\d-\d\d(T|$)/
const compareMoments = (one: string, other: string) => Number(one > other) - Number(one < other)

/**
 * Filter, order and pages of a list. 5,000 rows take a few milliseconds a key stroke: the first one puts the rows' texts
 * together for all, and the order is kept while the customer types.
 *
 *     const list = useList({ rows: () => store.accounts, search: (a) => [a.login], sorts: { login: (a) => a.login } })
 *     <ListHead :list="list" :sorts="[{ value: 'login', asc: …, desc: … }]" />
 *     <ListStates :list="list" …><Row v-for="account in list.rows" …/></ListStates>
 */
export function useList<Row>(options: ListOptions<Row>): List<Row> {
  const query = ref<string | null>('')
  const chosenSort = ref<ListSort>()
  /** The customer's choice; without one, the list's own order. */
  const sort = computed({ get: () => chosenSort.value ?? options.sort, set: (sort) => (chosenSort.value = sort) })
  const chosenPage = ref(1)
  rememberView(query, chosenSort, chosenPage)

  /** Asked for once after each change: `rows` may filter and sort thousands. */
  const all = computed(options.rows)

  /** Read as the filter's field reads what is pasted. */
  const textOf = (row: Row) => toSearchText(readExactly((options.search?.(row) ?? []).filter(Boolean).join('\n')))
  const texts = computed(() => all.value.map(textOf))
  const alphabetical = computed(() => new Intl.Collator(currentLocale(), { numeric: true }).compare)

  /** Positions of the rows in the chosen order; rows without a value come last either way. */
  const order = computed(() => {
    const rows = all.value
    const positions = rows.map((_, index) => index)
    const direction = sort.value?.order === 'desc' ? -1 : 1
    const compare = sort.value && options.comparisons?.[sort.value.key]
    if (compare) return positions.sort((a, b) => direction * compare(rows[a]!, rows[b]!))
    const read = sort.value && options.sorts?.[sort.value.key]
    if (!read) return positions
    const values = rows.map(read)
    const isMissing = (value: Value) => value === null || value === undefined || value === ''
    const areMoments = values.every((value) => isMissing(value) || moment.test(String(value)))
    return positions.sort((a, b) => {
      const [left, right] = [values[a], values[b]]
      if (isMissing(left) || isMissing(right)) return Number(isMissing(left)) - Number(isMissing(right))
      if (typeof left === 'string' || typeof right === 'string')
        return direction * (areMoments ? compareMoments : alphabetical.value)(String(left), String(right))
      return direction * (Number(left) - Number(right))
    })
  })

  const found = computed(() => {
    const wanted = toSearchText(query.value ?? '').trim()
    if (!wanted) return order.value
    const shown = toSearchText(toShownName(wanted)) || wanted // "xn--…" may come from a letter
    return order.value.filter((index) => texts.value[index]!.includes(wanted) || texts.value[index]!.includes(shown))
  })
  const pageSize = options.pageSize ?? Infinity
  const pages = computed(() => Math.max(1, Math.ceil(found.value.length / pageSize)))

  const page = computed({
    get: () => Math.min(chosenPage.value, pages.value),
    set: (number) => (chosenPage.value = number),
  })

  watch([query, sort], () => (page.value = 1))
  watch(pages, (count) => (chosenPage.value = Math.min(chosenPage.value, count)))

  const shown = computed(() => {
    const start = pageSize === Infinity ? 0 : (page.value - 1) * pageSize
    return found.value.slice(start, start + pageSize).map((index) => all.value[index]!)
  })
  const sorted = computed(() => order.value.map((index) => all.value[index]!))
  const foundRows = computed(() => found.value.map((index) => all.value[index]!))
  const total = computed(() => found.value.length)
  const isPaged = computed(() => all.value.length > pageSize)

  return reactive({ query, sort, page, pages, isPaged, total, sorted, found: foundRows, rows: shown }) as List<Row>
}
