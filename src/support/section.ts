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
        // Requests to move a site have no page yet; links to it lead to the support all the same.
        { path: 'moves', redirect: ({ query }) => ({ path: '/support', query }) },
        { path: ':id(\\d+)', name: 'support-ticket', component: () => import('./conversation/TicketPage.vue') },
      ],
    },
    { path: '/feedback', component: () => import('./FeedbackPage.vue') },
  ],
})
