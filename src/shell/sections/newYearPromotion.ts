import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useCustomerStore } from '@/session/customer'
import { hasDialog } from './dialogs'

/** The New Year promotion is open; its banner and its link open it from anywhere. */
export const isNewYearPromotionOpen = ref(false)

/** It is for developers' accounts alone, and only where a section brings its dialog. */
export const hasNewYearPromotion = () => useCustomerStore().customer.isDev() && hasDialog('openNewYearPromoModal')

const parameter = 'new-year-2027'

/** Opens the promotion for an address with `?new-year-2027`, and takes the parameter away. */
export function followNewYearLinks() {
  const route = useRoute()
  const router = useRouter()
  watch(
    () => route.fullPath,
    () => {
      if (!hasNewYearPromotion()) isNewYearPromotionOpen.value = false
      else if (parameter in route.query) {
        isNewYearPromotionOpen.value = true
        const { [parameter]: _, ...query } = route.query
        router.replace({ path: route.path, query, hash: route.hash }).catch(() => {})
      }
    },
    { immediate: true },
  )
}
