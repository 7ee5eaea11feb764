import { firstValueFrom, fromEvent, takeUntil, type Observable } from 'rxjs'
import { onBeforeUnmount } from 'vue'
import { useRunning } from '@/uikit/actions/useRunning'

/** Sends a stream's request and gives its one answer. */
type Ask = <Answer>(stream: Observable<Answer>) => Promise<Answer>

/**
 * The requests of one step of the sign-in screen: one at a time, so that no second press does anything, and none outlives the
 * step: leaving it cancels what runs, and whatever still comes back is dropped.
 */
export function useStepRequest() {
  const { isRunning, run: runOnce } = useRunning()
  const leaving = new AbortController()
  onBeforeUnmount(() => leaving.abort())

  const ask: Ask = (stream) => firstValueFrom(stream.pipe(takeUntil(fromEvent(leaving.signal, 'abort'))))

  const run = (work: (ask: Ask, signal: AbortSignal) => Promise<unknown>, onFailure?: (error: unknown) => unknown) =>
    runOnce(async () => {
      try {
        await work(ask, leaving.signal)
      } catch (error) {
        if (leaving.signal.aborted) return
        if (!onFailure) throw error
        onFailure(error)
      }
    })
  return { isRunning, run }
}
