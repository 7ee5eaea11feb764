import { createInjectionState } from '@vueuse/core'
import { computed, ref } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { writeNumber } from '@/uikit/fields/typed'
import { usePartnerStore } from '../partnerStore'
import { floorToKopecks } from './payoutModels'
import { usePayoutStore } from './payoutStore'

const [providePayoutPage, injectPayoutPage] = createInjectionState(() => {
  const partner = usePartnerStore()
  const store = usePayoutStore()
  const typed = ref<string>()
  return {
    contract: useResource({ read: ({ signal }) => partner.loadPartnerContract(signal) }),
    /** The logins of those who can be paid. */
    referrals: useResource({
      empty: (): string[] => [],
      read: async ({ signal }) => (await store.loadReferralLogins(signal)).toSorted((a, b) => a.localeCompare(b)),
    }),
    /** The whole balance until something is typed. A text: as a number, "100." would lose its point. */
    amount: computed({
      get: () => typed.value ?? writeNumber(floorToKopecks(partner.partnerInfo.partnerBalance)),
      set: (text) => (typed.value = text),
    }),
  }
})

export { providePayoutPage }

/** What the payout forms share while the page is open. */
export const usePayoutPage = () => injectPayoutPage()!
