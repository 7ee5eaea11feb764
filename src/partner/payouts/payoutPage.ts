import { createInjectionState } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import type { PartnerContract } from '../models'
import { usePartnerStore } from '../partnerStore'
import { floorToKopecks } from './payoutModels'

const [providePayoutPage, injectPayoutPage] = createInjectionState(() => {
  const partner = usePartnerStore()
  const typed = ref<string>()
  return {
    contract: shallowRef<PartnerContract>(),
    referrals: shallowRef<string[]>([]),
    /** The whole balance until something is typed. A text: as a number, "100." would lose its point. */
    amount: computed({
      get: () => typed.value ?? String(floorToKopecks(partner.partnerInfo.partnerBalance)),
      set: (text) => (typed.value = text),
    }),
  }
})

export { providePayoutPage }

/** What the payout forms share while the page is open. */
export const usePayoutPage = () => injectPayoutPage()!
