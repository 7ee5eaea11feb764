/*
 * Declares the routes of the partner pages, the payout pages and the promo materials, together
 * with the texts and the one door that this section offers. Pages, texts and store are behind
 * dynamic imports, so each is fetched when it is first needed. The bare parent paths redirect to a
 * default tab, so the parent pages are not left without a child.
 */
import { defineSection } from '@/shell/sections/defineSection'

/**
 * Child paths without a leading slash are appended to the parent's, while redirects are written in
 * full: 'clients/list' under '/partners' answers to /partners/clients/list.
 */
export default defineSection({
  texts: () => import('./en.json'),
  doors: { partner: async () => (await import('./partnerStore')).usePartnerStore() },
  routes: [
    { path: '/partnership', component: () => import('./overview/PartnershipIndex.vue') },
    {
      path: '/partners',
      // The frame around the tabs below; it stays mounted while the customer moves between them.
      component: () => import('./PartnersIndex.vue'),
      children: [
        { path: '', redirect: '/partners/clients/list' },
        { path: 'clients', redirect: '/partners/clients/list' },
        {
          path: 'clients/list',
          name: 'partners-clients-list',
          component: () => import('./clients/PartnersClientsList.vue'),
        },
        {
          path: 'clients/transactions',
          name: 'partners-clients-transactions',
          component: () => import('./clients/PartnersClientsTransactions.vue'),
        },
        {
          path: 'clients/transactions/:login',
          name: 'partners-clients-transactions-login',
          // With props set, the login from the address reaches the page as a prop. The path needs
          // a login: without one, the route above matches.
          component: () => import('./clients/PartnersClientsTransactionsLogin.vue'),
          props: true,
        },
        { path: 'stats', redirect: '/partners/stats/graphs' },
        {
          path: 'stats/graphs',
          name: 'partners-stats-graphs',
          component: () => import('./statistics/PartnersStatsGraphs.vue'),
        },
        {
          path: 'stats/details',
          name: 'partners-stats-details',
          component: () => import('./statistics/PartnersStatsDetails.vue'),
        },
        { path: 'sites', component: () => import('./sites/PartnersSites.vue') },
      ],
    },
    {
      path: '/payout',
      // Route meta is merged from parent to child, so keepsScroll holds for every payout tab
      // without being repeated.
      component: () => import('./payouts/PayoutIndex.vue'),
      meta: { keepsScroll: true },
      children: [
        { path: '', redirect: '/payout/self' },
        { path: 'self', name: 'payout-self', component: () => import('./payouts/PayoutSelf.vue') },
        { path: 'account', name: 'payout-account', component: () => import('./payouts/PayoutAccount.vue') },
        { path: 'yandex', name: 'payout-yandex', component: () => import('./payouts/PayoutYandex.vue') },
        { path: 'bill', name: 'payout-bill', component: () => import('./payouts/PayoutBill.vue') },
      ],
    },
    { path: '/promo', component: () => import('./materials/PromoIndex.vue') },
  ],
})
