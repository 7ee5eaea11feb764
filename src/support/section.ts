import { isFeatureEnabled } from '@/core/features'
import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  doors: { tickets: async () => (await import('./ticketStore')).useTicketStore() },
  routes: [
    {
      path: '/support',
      component: () => import('./SupportPage.vue'),
      children: [
        { path: '', name: 'support-index', component: () => import('./tickets/TicketsPage.vue') },
        {
          path: 'moves',
          name: 'support-moves',
          component: () => import('./moves/SupportSitemoveList.vue'),
          beforeEnter: ({ query }) => isFeatureEnabled('sitemoves') || { path: '/support', query },
        },
        { path: ':id(\\d+)', name: 'support-ticket', component: () => import('./conversation/TicketPage.vue') },
      ],
    },
    { path: '/feedback', component: () => import('./FeedbackPage.vue') },
  ],
})
