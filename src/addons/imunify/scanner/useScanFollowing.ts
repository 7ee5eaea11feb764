import { computed, ref } from 'vue'
import { usePolling } from '@/session/usePolling'
import { useScannerStore } from './scannerStore'
import { isInProgress } from './scans'

const pause = 2000

/** Asks for the listed scans that run, whoever has started them, and for those that are handed to `followScans`. */
export function useScanFollowing() {
  const store = useScannerStore()
  /** Scans that were started here and not read since. */
  const started = ref<number[]>([])
  const followed = computed(() => {
    const running = store.sites.data.flatMap(({ last_scan }) => (isInProgress(last_scan) && last_scan?.id) || [])
    return [...new Set([...started.value, ...running])]
  })
  let nextPause = pause

  const polling = usePolling({
    ask(options) {
      nextPause = pause
      return store.readScans(followed.value, options)
    },
    apply(scans) {
      store.showScans(scans)
      started.value = started.value.filter((id) => !scans.some((scan) => scan.id === id))
    },
    interval: () => nextPause,
    waitsFirst: true,
    when: () => followed.value.length > 0,
  })

  return function followScans(ids: number[]) {
    started.value.push(...ids)
    nextPause = 0
    void polling.start()
  }
}
