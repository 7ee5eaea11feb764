import { onScopeDispose } from 'vue'
import { warnOfFailure } from '@/seo'
import { usePolling } from '@/session/usePolling'
import { useScreenData } from '@/shell/frame/screenData'
import { pollingInterval } from './analysis'

interface Following {
  load: () => Promise<unknown>
  isRunning: () => boolean
  /** Emptied when the screen goes, so that the next one starts with its loader. */
  resources: { reset(): void }[]
}

/** Loads a screen's analysis, and again and again while it runs. The result loads it anew, and tells a failure. */
export function useFollowing({ load, isRunning, resources }: Following) {
  const polling = usePolling({ ask: load, when: isRunning, interval: pollingInterval, waitsFirst: true })
  const reload = () =>
    load()
      .catch(warnOfFailure)
      .then(() => polling.start())

  void reload()
  useScreenData(reload)
  onScopeDispose(() => resources.forEach((resource) => resource.reset()))
  return reload
}
