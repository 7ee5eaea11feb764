/*
 * Loads servers thirty at a time for a search field. A change of `text` waits for a pause in
 * typing and starts again at the first page, while `loadMore` passes the present list to `load`,
 * which adds to it. Each load begins anew in `loads`, so the reply to an older one can't change
 * the state.
 */
import { onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { latest } from '@/core/async/latest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { allOf, search } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'

const pageSize = 30
const typingPause = 500

/** The servers that pass a filter, page after page, of the newest search only. Without a filter there are none. */
export function useServerSearch(filter: string | undefined) {
  const service = createServiceClient(ManageServiceHttpClient)
  const text = ref('')
  const servers = shallowRef<VpsInfo[]>([])
  const hasMore = ref(false)
  const state = ref<'pending' | 'success' | 'error'>('success')
  const loads = latest()
  onScopeDispose(loads.drop)

  async function load(before: VpsInfo[] = []) {
    if (filter === undefined) return
    const isNewest = loads.begin()
    state.value = 'pending'
    try {
      // The list so far sets the offset: with 30 servers shown, the next request skips 30.
      const request = {
        offset: before.length,
        limit: pageSize,
        filter: allOf(search(['display_name'], text.value), filter),
      }
      const { vps = [], total_count } = await service.getList(request, freshReadOptions())
      if (!isNewest()) return
      servers.value = [...before, ...vps]
      // Without a `total_count` the comparison is with NaN and gives false, so no further page is
      // offered.
      hasMore.value = servers.value.length < Number(total_count)
      state.value = 'success'
    } catch (error) {
      if (!isNewest()) return
      // A failed further page drops the earlier ones too, which fits `retry`, as it starts from
      // the first page.
      servers.value = []
      state.value = 'error'
      GlobalErrorHandler.handleIfThrowable(error)
    }
  }

  watch(text, (_, __, onCleanup) => {
    hasMore.value = false // a further page would be one of another search
    const timer = setTimeout(() => load(), typingPause)
    onCleanup(() => clearTimeout(timer))
  })
  void load()

  return reactive({ text, servers, hasMore, state, retry: () => load(), loadMore: () => load(servers.value) })
}
