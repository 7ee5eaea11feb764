/*
 * Declares the routes of the sitemap section: the form, the history and the plans, all shown
 * inside one frame and loaded on demand. The paths of the children continue `rootPath`, so they
 * must agree with the constants beside it.
 */
import { defineSection } from '@/shell/sections/defineSection'
import { rootPath } from './paths'
import { texts } from './texts'

export default defineSection({
  texts,
  routes: [
    {
      path: rootPath,
      component: () => import('./CloudservicesSitemapSection.vue'),
      children: [
        { path: '', name: 'sitemap-index', component: () => import('./order/CloudservicesSitemapIndex.vue') },
        {
          path: 'history',
          name: 'sitemap-history',
          component: () => import('./history/CloudservicesSitemapHistory.vue'),
        },
        { path: 'plans', name: 'sitemap-plans', component: () => import('./plans/CloudservicesSitemapPlansIndex.vue') },
      ],
    },
  ],
})
