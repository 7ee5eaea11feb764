import { computed, onScopeDispose, watch } from 'vue'
import { useLbStore } from '../lbStore'
import type { BalancerDraft } from './balancerDraft'

const pause = 200

/** Loads the price whenever the draft changes it. */
export function useBalancerPrice(draft: BalancerDraft) {
  const { price } = useLbStore()
  const request = computed(() => {
    const { type, access_type, region, ip_address } = draft
    return { type, access_type, region, ip_address }
  })
  const loadPrice = () => price.ensureFresh(request.value)
  watch(
    request,
    (_, __, onCleanup) => {
      const timer = setTimeout(loadPrice, pause)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  onScopeDispose(price.reset)

  const isPriceLoading = computed(() => price.isLoading || JSON.stringify(price.key) !== JSON.stringify(request.value))
  return { loadPrice, isPriceLoading }
}
