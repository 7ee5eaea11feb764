/*
 * Declares the routes of the site analyzer under one frame page. The paths of the children are
 * relative to `rootPath`, and the history goes down from sites to a site, a page and a single
 * analysis, each level adding one id to the address. Every component is imported on demand, so its
 * code loads when its route is first visited.
 */
import { defineSection } from '@/shell/sections/defineSection'
import { rootPath } from './paths'
import { texts } from './texts'

export default defineSection({
  texts,
  routes: [
    {
      path: rootPath,
      component: () => import('./frame/SiteAnalyzerSectionPage.vue'),
      children: [
        { path: '', name: 'site-analyzer-index', component: () => import('./form/CloudservicesSiteAnalyzerIndex.vue') },
        {
          path: 'history',
          name: 'site-analyzer-history',
          component: () => import('./sites/CloudservicesSiteAnalyzerHistoryDomainsList.vue'),
        },
        {
          path: 'history/:domainId',
          name: 'site-analyzer-history-domainId',
          props: true,
          // `props: true` hands the ids in the path to the component as props, so their names in
          // the path must match the props it declares.
          component: () => import('./domain/CloudservicesSiteAnalyzerHistoryDomain.vue'),
        },
        {
          path: 'history/:domainId/:pageId',
          name: 'site-analyzer-history-domainId-pageId',
          props: true,
          component: () => import('./page/CloudservicesSiteAnalyzerHistoryPage.vue'),
        },
        {
          path: 'history/:domainId/:pageId/:analysisId',
          name: 'site-analyzer-history-domainId-pageId-analysisId',
          props: true,
          component: () => import('./page/CloudservicesSiteAnalyzerHistoryAnalysis.vue'),
        },
        {
          path: 'plans',
          name: 'site-analyzer-plans',
          component: () => import('./frame/CloudservicesSiteAnalyzerPlansIndex.vue'),
        },
      ],
    },
  ],
})
