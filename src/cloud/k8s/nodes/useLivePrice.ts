import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { RequestOptions } from '@/service-definitions/request'

const pause = 600

const shown = new Set<() => Promise<void>>()
/** For an order: all prices of this kind that stand on the screen. */
export const recalculateLivePrices = () => Promise.all([...shown].map((recalculate) => recalculate()))

/**
 * The price of what is being edited: asked for at once, and again when `inputs` have rested for a moment. A price that
 * can't be had is absent. `isInstant` tells that `calculate` needs no request for the present inputs.
 */
export function useLivePrice<Result>(
  inputs: () => unknown,
  calculate: (options: RequestOptions) => Promise<Result | undefined>,
  isInstant = () => false,
) {
  const price = shallowRef<Result>()
  const calculating = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  let request: AbortController | undefined

  function cancel() {
    clearTimeout(timer)
    request?.abort(new DOMException('Cancelled by user', 'AbortError'))
  }

  async function calculatePrice() {
    const { signal } = (request = new AbortController())
    const result = await calculate({ ...freshReadOptions(), signal }).catch(
      (error: unknown) => void GlobalErrorHandler.handleIfThrowable(error),
    )
    if (signal.aborted) return
    price.value = result
    calculating.value = false
  }

  function recalculate() {
    cancel()
    calculating.value = true
    return calculatePrice()
  }
  shown.add(recalculate)
  onScopeDispose(() => shown.delete(recalculate))

  watch(
    () => JSON.stringify([inputs()]),
    (_, before) => {
      cancel()
      calculating.value = true
      if (before === undefined || isInstant()) void calculatePrice()
      else timer = setTimeout(calculatePrice, pause)
    },
    { immediate: true },
  )
  onScopeDispose(cancel)

  return { price, calculating }
}
