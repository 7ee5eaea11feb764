import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  routes: [
    {
      path: '/pay',
      component: () => import('./topUp/PaySectionLayout.vue'),
      children: [
        {
          path: '',
          component: () => import('./topUp/PayDataPage.vue'),
          children: [
            {
              path: '',
              component: () => import('./topUp/PayTabsPage.vue'),
              children: [
                { path: '', component: () => import('./topUp/PayIndexPage.vue') },
                { path: 'history', component: () => import('./history/PayHistoryPage.vue') },
              ],
            },
            {
              path: ':country/type/:type',
              props: ({ params, query }) => ({ ...params, currency: query.currency?.toString() }),
              component: () => import('./topUp/PayTypePage.vue'),
            },
          ],
        },
        { path: 'ru', redirect: '/pay' },
        { path: 'success', component: () => import('./topUp/PaySuccessPage.vue') },
        { path: 'fail', component: () => import('./topUp/PayFailPage.vue') },
      ],
    },
  ],
  texts,
  bannerDialogs: { openPromisedPayModal: () => import('./promisedPay/IndexCommonPromisedPayModal.vue') },
})
