import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [],
  texts: () => import('./en.json'),
  doors: {
    newYear2026Banner: async () => (await import('./IndexCommonNewYear2026PromoBanner.vue')).default,
  },
})
