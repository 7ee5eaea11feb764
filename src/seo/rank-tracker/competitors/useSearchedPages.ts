import { computed, onDeactivated, reactive, ref, watch } from 'vue'
import { createResource } from '@/core/changes/resource'
import { useSearchAndPage, warnOfFailure } from '@/seo'
import type { RequestOptions } from '@/service-definitions/request'
import { useWhileShown } from '../common/useWhileShown'
import type { Search } from '../lookups'

export interface SearchedPages {
  query: string | null
  page: number
  readonly pages: number
  readonly isLoading: boolean
  /** A search runs; the last rows stay meanwhile. */
  readonly isSearching: boolean
  readonly hasFailed: boolean
  load: () => Promise<unknown>
}

/** A list that the back end searches and pages. Another `subject` begins with the first page and an empty search. */
export function useSearchedPages<Data extends { pagination?: { pages_total?: number } }>(
  subject: () => string,
  read: (search: Search, options: RequestOptions) => Promise<Data>,
) {
  const { query, text, page, clearSearch } = useSearchAndPage(subject)
  const isAfterTyping = ref(false)
  const result = createResource<Partial<Data>, Search & { subject: string }>({
    empty: () => ({}),
    read: (options, search) => read(search, options),
    keepsDataBetweenKeys: true,
  })

  watch(
    subject,
    () => {
      clearSearch()
      result.reset()
    },
    { flush: 'sync' },
  )

  function load() {
    isAfterTyping.value = result.key !== undefined && result.key.text !== text.value
    return result.load({ subject: subject(), text: text.value, page: page.value }).catch(warnOfFailure)
  }
  useWhileShown(
    load,
    subject,
    () => text.value,
    () => page.value,
  )
  onDeactivated(result.reset)

  const list: SearchedPages = reactive({
    query,
    page,
    pages: computed(() => result.data.pagination?.pages_total ?? 1),
    isLoading: computed(() => result.isLoading && !isAfterTyping.value),
    isSearching: computed(() => result.isFetching && isAfterTyping.value),
    hasFailed: computed(() => result.hasFailed),
    load,
  })
  return { list, data: computed(() => result.data) }
}
