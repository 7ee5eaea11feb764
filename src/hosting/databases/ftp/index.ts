import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

/** The field for a directory of the hosting account. */
export const FtpCommonPathSelector = defineAsyncComponent(withTexts(() => import('./FtpCommonPathSelector.vue'), texts))
