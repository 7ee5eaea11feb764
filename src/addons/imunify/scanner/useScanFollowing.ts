import { ref } from 'vue'
import { usePolling } from '@/session/usePolling'
import { useScannerStore } from './scannerStore'
import { isInProgress } from './scans'

const pause = 2000

/** Gives `followScans`, which asks for scans until none of them runs. */
export function useScanFollowing() {
  const store = useScannerStore()
  const followed = ref<number[]>([])
  let nextPause = pause

  const polling = usePolling({
    ask(options) {
      nextPause = pause
      return store.readScans(followed.value, options)
    },
    apply(scans) {
      store.showScans(scans)
      // Their ids travel in the address, which has its limits.
      const ended = new Set(scans.filter((scan) => !isInProgress(scan)).map(({ id }) => id))
      followed.value = followed.value.filter((id) => !ended.has(id))
    },
    until: (scans) => scans.length > 0 && !scans.some(isInProgress),
    interval: () => nextPause,
    waitsFirst: true,
    when: () => followed.value.length > 0,
  })

  return function followScans(ids: number[], { delayFirst = false } = {}) {
    if (!ids.length) return
    followed.value = [...new Set([...followed.value, ...ids])]
    nextPause = delayFirst ? pause : 0
    void polling.start()
  }
}
