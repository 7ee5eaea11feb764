/** What others need to let the customer write a schedule. */
import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

/** All five menus, as part of a form. */
export const CrontabScheduleMenus = defineAsyncComponent(
  withTexts(() => import('./schedule/CrontabScheduleMenus.vue'), texts),
)
/** All five fields to type into, as part of a form. */
export const CrontabScheduleFields = defineAsyncComponent(
  withTexts(() => import('./schedule/CrontabScheduleFields.vue'), texts),
)
