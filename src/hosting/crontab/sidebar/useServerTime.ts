import { computed, onScopeDispose, ref } from 'vue'
import { useCrontabStore } from '../crontabStore'

/** Moscow's distance from UTC. By hand: the browser's own calendar takes a phone 100 ms when it is first asked. */
const moscow = 3 * 3_600_000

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
  return computed(() => new Date(now.value + store.timeDiff * 1000 + moscow).toISOString().slice(11, 19))
}
