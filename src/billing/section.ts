import { defineSection } from '@/shell/defineSection'
import { texts } from './texts'

export default defineSection({
  routes: [],
  texts,
  bannerDialogs: { openPromisedPayModal: () => import('./promisedPay/IndexCommonPromisedPayModal.vue') },
})
