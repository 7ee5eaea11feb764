import { defineSection } from '@/shell/sections/defineSection'

const firstPage = '/document/papers/list'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      path: '/document',
      component: () => import('./DocumentPage.vue'),
      children: [
        { path: '', name: 'document-index', redirect: firstPage },
        {
          path: 'papers',
          component: () => import('./papers/DocumentPapersPage.vue'),
          children: [
            { path: '', name: 'document-papers', redirect: firstPage },
            {
              path: 'list',
              name: 'document-papers-list',
              component: () => import('./papers/DocumentPapersListPage.vue'),
            },
            {
              path: 'history',
              name: 'document-papers-history',
              component: () => import('./orders/DocumentPapersHistoryPage.vue'),
            },
          ],
        },
        { path: 'digital', name: 'document-digital', component: () => import('./digital/DocumentDigitalPage.vue') },
      ],
    },
  ],
})
