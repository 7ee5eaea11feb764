import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

export { useLbStore } from './lbStore'

export const CloudLbTableBalancer = defineAsyncComponent(
  withTexts(() => import('./list/CloudLbTableBalancer.vue'), texts),
)
