import { settings } from '@/settings'
import { defineSection } from '@/shell/defineSection'

/** The kit's components in all their states: while developing, and where a test asks for the feature "dev/kit". */
const isOpen = import.meta.env.DEV || settings.features.includes('dev/kit')

export default defineSection({
  routes: isOpen ? [{ path: '/dev/kit', component: () => import('./KitPage.vue') }] : [],
})
