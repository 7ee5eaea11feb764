import { createAbortError } from '@/core/errors/errors'

/** What the storage has answered to a file that was sent past its client. Status 0: nothing. */
export class StorageReplyError extends Error {
  constructor(readonly status: number) {
    super(`The storage answered an upload with status ${status}`)
  }
}

const statusOf = (error: unknown) => {
  const { status, $metadata } = error as { status?: number; $metadata?: { httpStatusCode?: number } }
  return status ?? $metadata?.httpStatusCode ?? 0
}
export const isGone = (error: unknown) => statusOf(error) === 404

/** No answer, or one that may be another in a minute. A refusal without CORS headers looks like no answer, too. */
export const isPassing = (error: unknown) => {
  const status = statusOf(error)
  return !status || status === 408 || status === 429 || (status >= 500 && status !== 501)
}

/** With pauses of up to half a minute, some ten minutes. */
const mostTries = 25
const longestPause = 30_000

/** Ends early when the line is back. */
const pause = (duration: number, signal?: AbortSignal) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer)
      window.removeEventListener('online', end)
      signal?.removeEventListener('abort', end)
      resolve()
    }
    const timer = setTimeout(end, duration)
    window.addEventListener('online', end)
    signal?.addEventListener('abort', end)
  })

export interface Watch {
  signal?: AbortSignal
  /** Told when it has to wait for the line or the storage, and when it goes on. */
  onStalled?: (isStalled: boolean) => void
}

/**
 * Repeats an attempt that a cut line or a busy storage has stopped. While the line is cut it doesn't give up; it goes on
 * trying, because some devices report a working line as cut.
 */
export async function persistently<Result>(attempt: () => Promise<Result>, { signal, onStalled }: Watch = {}) {
  let tries = 0
  for (let pauses = 0; ; pauses++) {
    if (signal?.aborted) throw createAbortError()
    try {
      const result = await attempt()
      onStalled?.(false)
      return result
    } catch (error) {
      if (navigator.onLine !== false) tries++
      if (signal?.aborted || !isPassing(error) || tries === mostTries) throw error
    }
    onStalled?.(true)
    await pause(Math.min(1000 * 2 ** pauses, longestPause), signal)
  }
}
