import { computed, onScopeDispose, ref } from 'vue'
import { providerOffset } from '@/core/constants'
import { useCrontabStore } from '../crontabStore'

/** "14:05:09" by the server's clock, anew at each turn of the second. */
export function useServerTime() {
  const store = useCrontabStore()
  const now = ref(0)
  let timer: ReturnType<typeof setTimeout>
  function tick() {
    now.value = Date.now()
    timer = setTimeout(tick, 1000 - (now.value % 1000))
  }
  tick()
  onScopeDispose(() => clearTimeout(timer))
  return computed(() => new Date(now.value + store.timeDiff * 1000 + providerOffset).toISOString().slice(11, 19))
}
