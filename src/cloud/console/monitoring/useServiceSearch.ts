import { onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { latest } from '@/core/async/latest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { searchServices, type MonitoredService } from './monitoredServices'

const pageSize = 30

/** What a service chooser offers: page after page, of the newest search only. A failed load leaves the list as it was. */
export function useServiceSearch() {
  const text = ref('')
  const services = shallowRef<MonitoredService[]>([])
  const hasMore = ref(false)
  const state = ref<'pending' | 'success' | 'error'>('pending')
  const loads = latest()
  let count = pageSize

  /** True when the list now shows what was asked for. */
  async function load(wanted = count) {
    const isNewest = loads.begin()
    count = wanted
    state.value = 'pending'
    try {
      const found = await searchServices(text.value.trim(), count)
      if (!isNewest()) return false
      services.value = found.services
      hasMore.value = found.hasMore
      state.value = 'success'
      return true
    } catch (error) {
      if (isNewest()) state.value = 'error'
      GlobalErrorHandler.handleIfThrowable(error)
      return false
    }
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  watch(text, () => {
    clearTimeout(timer)
    timer = setTimeout(() => void load(pageSize), 500)
  })
  onScopeDispose(() => clearTimeout(timer))
  void load()

  return reactive({
    text,
    services,
    hasMore,
    state,
    retry: () => load(),
    loadMore: () => load(count + pageSize),
    loadAll() {
      clearTimeout(timer)
      return load(Number.MAX_SAFE_INTEGER)
    },
  })
}
