import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import type { RequestOptions } from '@/service-definitions/request'

const pageSize = 30
const typingPause = 500

interface Found<Item> {
  items: Item[]
  hasMore: boolean
}
interface Wanted {
  text: string
  /** How many, from the first on. */
  count: number
}

/** What a chooser offers: page after page, of the newest search only. `before` holds the pages that are there already. */
export function useSearch<Item>(
  find: (wanted: Wanted & { before: Item[]; pageSize: number }, options: RequestOptions) => Promise<Found<Item>>,
  { keepsOnFailure = false } = {},
) {
  const text = ref('')
  const search = useResource({
    waits: true,
    empty: (): Found<Item> => ({ items: [], hasMore: false }),
    keepsDataBetweenKeys: true,
    forgetsOnFailure: true,
    read: (options, wanted: Wanted): Promise<Found<Item>> =>
      find({ ...wanted, before: search.data.items.slice(0, wanted.count - pageSize), pageSize }, options),
  })
  const found = computed<Found<Item>>((last) => (keepsOnFailure && !search.isLoaded && last) || search.data)

  let timer: ReturnType<typeof setTimeout> | undefined
  /** True when the list now shows what was asked for. */
  async function load(count = pageSize) {
    clearTimeout(timer)
    try {
      await search.load({ text: text.value, count })
      return true
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      return false
    }
  }
  watch(text, () => {
    clearTimeout(timer)
    timer = setTimeout(load, typingPause)
  })
  onScopeDispose(() => clearTimeout(timer))
  void load()

  return reactive({
    text,
    items: computed(() => found.value.items),
    hasMore: computed(() => found.value.hasMore),
    isFetching: computed(() => search.isFetching),
    hasFailed: computed(() => search.hasFailed),
    /** The items are those of the typed text, no longer of an earlier one. */
    isCurrent: computed(() => search.isLoaded && search.key?.text === text.value),
    retry: () => load(search.key?.count),
    /** Where another text is typed already, a further page would be one of the last search. */
    loadMore: () => load(search.key?.text === text.value ? search.key.count + pageSize : pageSize),
    loadAll: () => load(Number.MAX_SAFE_INTEGER),
  })
}
