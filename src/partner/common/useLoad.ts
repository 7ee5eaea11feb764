import { onScopeDispose, shallowReactive } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'

/** Cancels what a screen has asked for when the screen goes. */
export function useClosingSignal() {
  const requests = new AbortController()
  onScopeDispose(() => requests.abort())
  return requests.signal
}

/** What one screen loads for itself. A load cancels the one before; after a failure the older data stay. */
export function useLoad<Data, Given extends unknown[]>(read: (signal: AbortSignal, ...given: Given) => Promise<Data>) {
  let request: AbortController | undefined
  onScopeDispose(() => request?.abort())

  async function load(...given: Given) {
    request?.abort()
    const { signal } = (request = new AbortController())
    Object.assign(state, { isLoading: true, hasFailed: false })
    try {
      const data = await read(signal, ...given)
      if (!signal.aborted) Object.assign(state, { data, isLoading: false })
    } catch (error) {
      if (signal.aborted) return
      Object.assign(state, { isLoading: false, hasFailed: true })
      GlobalErrorHandler.handleError(error)
    }
  }

  const state = shallowReactive({ data: undefined as Data | undefined, isLoading: false, hasFailed: false, load })
  return state
}
