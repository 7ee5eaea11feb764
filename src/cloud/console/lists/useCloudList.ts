import { computed, nextTick, onBeforeMount, proxyRefs, watch, type Ref } from 'vue'
import type { Resource } from '@/core/changes/resource'
import { useResource } from '@/core/changes/useResource'
import type { RequestOptions } from '@/service-definitions/request'
import { useDeepSearch, type SearchKeys } from '@/uikit/lists/deepSearch'
import { refreshAfterLoad } from '../pages/useCloudChanges'
import { isNarrowed, useListChoices, type CloudList, type ListOptions, type ListWish } from './listChoices'

/**
 * A list that the back end searches, sorts and pages. It is read past the cache, and only the newest answer counts.
 *
 *     const list = useCloudList({
 *       viewId: 'cloud_servers_list_view',
 *       sort: { key: 'date_create', order: 'desc' },
 *       events: serverEvents,
 *       async read({ offset, limit, sort, search: text, regions }, options) {
 *         const filter = allOf(search(['display_name', 'ip'], text), oneOf('region.id', regions))
 *         const reply = await service.getList({ offset, limit, filter, sort: `${sort.key} ${sort.order}` }, options)
 *         return { items: reply.vps, totalCount: reply.total_count }
 *       },
 *     })
 */
export function useCloudList<Row extends { id: string }>(
  options: ListOptions & {
    /** As for a resource. */
    forgetsOnFailure?: boolean
    read(
      wish: ListWish & { offset: number; limit: number },
      options: RequestOptions,
    ): Promise<{ items?: Row[]; totalCount?: number }>
  },
): CloudList<Row> & { /** Shows the record that an action has answered with. */ show(changed: Row): void } {
  const { pageSize: limit = 30, typingPause = 500 } = options
  const lastPage = (total: number) => Math.max(1, Math.ceil(total / limit))

  const resource = useResource<{ rows: Row[]; total: number; wish: ListWish } | undefined, ListWish & { page: number }>(
    {
      waits: true,
      empty: () => undefined,
      keepsDataBetweenKeys: true,
      forgetsOnFailure: options.forgetsOnFailure,
      async read(requestOptions, { page, ...wish }) {
        const { items = [], totalCount } = await options.read(
          { ...wish, offset: (page - 1) * limit, limit },
          requestOptions,
        )
        const total = Number(totalCount) || 0
        // The page's last row has gone. The load of the last page that exists takes this one's place.
        if (page > lastPage(total) && !requestOptions.signal?.aborted) {
          choices.page = lastPage(total)
          await nextTick()
        }
        return { rows: items, total, wish }
      },
    },
  )

  const { choices, wish, awaitsView, reload } = useListChoices(options, typingPause, () => refreshAfterLoad(resource))
  const key = computed(() => ({ ...wish.value, page: choices.page }))
  const load = () => resource.load(key.value)
  watch(() => JSON.stringify(key.value), load, { immediate: true })

  return proxyRefs({
    choices,
    rows: computed(() => resource.data?.rows ?? []),
    total: computed(() => resource.data?.total ?? 0),
    pages: computed(() => lastPage(resource.data?.total ?? 0)),
    isLoading: computed(() => awaitsView.value || (resource.isLoading && !resource.data)),
    isChanging: computed(() => resource.isLoading),
    hasFailed: computed(() => resource.hasFailed),
    isEmpty: computed(() => !!resource.data && !resource.data.total && !isNarrowed(resource.data.wish)),
    retry: load,
    reload,
    show: (changed: Row) =>
      resource.update(
        (data) => data && { ...data, rows: data.rows.map((row) => (row.id === changed.id ? changed : row)) },
      ),
  })
}

/** What to ask for where a row of the list's own takes the first place of page 1: every page begins one record earlier. */
export const afterLeadingRow = (offset: number, limit: number) =>
  offset ? { offset: offset - 1, limit } : { offset, limit: limit - 1 }

function usePages<Row>(found: Readonly<Ref<Row[]>>, choices: { page: number }, pageSize = 30) {
  const pages = computed(() => Math.max(1, Math.ceil(found.value.length / pageSize)))
  // On the way back the page is known before the rows are, or has gone meanwhile.
  watch(found, ({ length }) => length && (choices.page = Math.min(choices.page, pages.value)), { immediate: true })
  return {
    rows: computed(() => found.value.slice((choices.page - 1) * pageSize, choices.page * pageSize)),
    total: computed(() => found.value.length),
    pages,
  }
}

/** The same as `useCloudList` for a list that a store holds whole. `arrange` filters and sorts what the search has found. */
export function useWholeCloudList<Row extends { id: string }>(
  options: ListOptions & {
    resource: Resource<Row[]>
    searchKeys: SearchKeys
    arrange(found: Row[], wish: ListWish): Row[]
  },
): CloudList<Row> {
  const { resource } = options
  const { choices, wish, awaitsView, reload } = useListChoices(options, 0, () => refreshAfterLoad(resource))
  const load = () => resource.load()
  onBeforeMount(load)

  const matches = useDeepSearch(
    () => wish.value.search,
    () => resource.data,
    { keys: options.searchKeys },
  )
  const found = computed(() => {
    // The search gives copies without the nested entries that don't match. Cards and their dialogs need whole records.
    const rows = new Map(resource.data.map((row) => [row.id, row]))
    return options.arrange(
      matches.value.map(({ id }) => rows.get(id)!),
      wish.value,
    )
  })

  return proxyRefs({
    choices,
    ...usePages(found, choices, options.pageSize),
    isLoading: computed(() => awaitsView.value || resource.isLoading),
    isChanging: false,
    hasFailed: computed(() => resource.hasFailed),
    isEmpty: computed(() => resource.isLoaded && !resource.data.length),
    retry: load,
    reload,
  })
}

/** Likewise for rows that the page has loaded and keeps true itself. `arrange` filters and sorts what the search has found. */
export function useLoadedCloudList<Row extends object>(
  options: Omit<ListOptions, 'events'> & {
    rows: () => Row[]
    searchKeys: SearchKeys
    arrange(found: Row[], wish: ListWish): Row[]
  },
): CloudList<Row> {
  const { choices, wish, awaitsView, reload } = useListChoices({ ...options, events: [] }, 0, async () => {})
  const found = useDeepSearch(() => wish.value.search, options.rows, { keys: options.searchKeys })
  const arranged = computed(() => options.arrange(found.value, wish.value))

  return proxyRefs({
    choices,
    ...usePages(arranged, choices, options.pageSize),
    isLoading: awaitsView,
    isChanging: false,
    hasFailed: false,
    isEmpty: computed(() => !options.rows().length),
    retry: reload,
    reload,
  })
}
