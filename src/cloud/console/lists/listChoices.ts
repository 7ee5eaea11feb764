import { computed, reactive, ref, toRef, watch } from 'vue'
import { useRoute } from 'vue-router'
import { ListViewMode } from '@/core/constants'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { rememberView } from '@/uikit/lists/rememberedView'
import type { ListSort } from '@/uikit/lists/useList'
import { keepView } from '../layout/layoutTableModel'
import { useCloudChanges, useCoalescedReload, type CloudEvents } from '../pages/useCloudChanges'

interface Choices {
  query: string | null
  /** Absent: the list's own order. */
  sort?: ListSort
  filter?: string
  /** None: all. */
  regions: string[]
  view: ListViewMode
  page: number
}

/** What `CloudServiceList` shows. */
export interface CloudList<Row> {
  readonly choices: Choices
  /** The rows of this page. */
  readonly rows: Row[]
  readonly total: number
  readonly pages: number
  /** There is nothing to show yet. */
  readonly isLoading: boolean
  /** The rows are still those of the choice before. */
  readonly isChanging: boolean
  readonly hasFailed: boolean
  /** The customer has no such service at all. */
  readonly isEmpty: boolean
  retry(): unknown
  /** Silently, for a change that no event tells of. */
  reload(): void
}

export interface ListWish {
  /** Trimmed, unless the list `keepsBlanks`. */
  search: string
  sort: ListSort
  filter?: string
  /** None: all. */
  regions: string[]
}

export interface ListOptions {
  /** By this name the back end remembers "table or cards". */
  viewId?: string
  sort: ListSort
  /** 30 unless told otherwise. */
  pageSize?: number
  /** In ms, before the back end is asked for what was typed; 500 unless told otherwise. */
  typingPause?: number
  /** The search text counts as it was typed. */
  keepsBlanks?: boolean
  events: CloudEvents | CloudEvents[]
}

export const isNarrowed = ({ search, filter, regions }: ListWish) => Boolean(search || filter || regions.length)

/** What both kinds of list share: the customer's choices, and the events that make them reload. */
export function useListChoices(options: ListOptions, pause: number, refresh: () => Promise<unknown>) {
  const { viewId, sort, events, keepsBlanks } = options
  const asked = useRoute().query.search
  const query = typeof asked === 'string' ? asked.trim() : ''
  const choices = reactive<Choices>({ query, regions: [], view: ListViewMode.Table, page: 1 })
  rememberView(...(['query', 'sort', 'filter', 'regions', 'page'] as const).map((name) => toRef(choices, name)))

  const typed = () => (keepsBlanks ? choices.query : choices.query?.trim()) ?? ''
  const search = ref(typed())
  watch(typed, (text, _, onCleanup) => {
    if (!text || !pause) return void (search.value = text)
    const timer = setTimeout(() => (search.value = text), pause)
    onCleanup(() => clearTimeout(timer))
  })
  const wish = computed<ListWish>(() => ({
    search: search.value,
    sort: choices.sort ?? sort,
    filter: choices.filter,
    regions: choices.regions,
  }))
  // At once, or the old page would be asked for with the new wish.
  watch(
    () => JSON.stringify(wish.value),
    () => (choices.page = 1),
    { flush: 'sync' },
  )

  const awaitsView = ref(!!viewId)
  if (viewId)
    void keepView(choices, viewId)
      .catch(GlobalErrorHandler.handleIfThrowable) // then it stays a table
      .finally(() => (awaitsView.value = false))

  const reload = useCoalescedReload(refresh)
  for (const source of [events].flat()) useCloudChanges(source, reload)

  return { choices, wish, awaitsView, reload }
}
