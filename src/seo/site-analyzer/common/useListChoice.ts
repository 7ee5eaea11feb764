import { computed, reactive } from 'vue'
import { useSearchAndPage } from '@/seo'
import type { ListSort } from '@/uikit/lists/useList'
import type { Sort } from '../listState'
import type { Rows } from '../requests'

interface Options<Key> {
  sort: () => Sort<Key>
  setSort: (sort: Sort<Key>) => void
  /** Whatever else leads back to the first page when it changes. */
  filters?: () => unknown
  rows: () => Rows<unknown>
}

/** Search text, order and page of a list that the back end cuts: `head` is for `ListHead`, `states` for `ListStates`. */
export function useListChoice<Key extends string>({ sort, setSort, filters = () => {}, rows }: Options<Key>) {
  const { query, text: search, page } = useSearchAndPage(sort, filters)
  const pages = computed(() => Math.max(1, rows().pageCount))

  const head = reactive({
    query,
    sort: computed({
      get: (): ListSort | undefined => ({ key: sort().sortBy, order: sort().sortOrder }),
      set: (chosen) => setSort(chosen ? { sortBy: chosen.key as Key, sortOrder: chosen.order } : { ...sort() }),
    }),
  })
  const states = reactive({
    page,
    pages,
    query: null,
    total: computed(() => rows().items.length),
    isPaged: computed(() => pages.value > 1),
  })
  return { head, states, search, pageIndex: computed(() => page.value - 1) }
}

/** A key of the sort menu, with the same title for either order. */
export const sortOption = (value: string, title: string) => ({ value, desc: title, asc: title })
