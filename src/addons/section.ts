import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

const sphinxStatus = () => import('./sphinx/CloudservicesSphinxIndex.vue')

export default defineSection({
  texts,
  routes: [
    { path: '/cloudservices', name: 'cloudservices', component: () => import('./list/CloudservicesIndex.vue') },
    { path: '/cloudservices/redis', component: () => import('./keyvalue/CloudservicesRedis.vue') },
    { path: '/cloudservices/memcached', component: () => import('./keyvalue/CloudservicesMemcached.vue') },
    { path: '/cloudservices/tarantool', component: () => import('./keyvalue/CloudservicesTarantool.vue') },
    {
      path: '/cloudservices/sphinx',
      component: () => import('./sphinx/CloudservicesSphinxSectionPage.vue'),
      children: [
        { path: '', name: 'sphinx-index', component: sphinxStatus },
        {
          path: 'indexing',
          name: 'sphinx-indexing',
          component: () => import('./sphinx/indexing/CloudservicesSphinxIndexing.vue'),
        },
        {
          path: 'searchd',
          name: 'sphinx-searchd',
          component: () => import('./sphinx/searchd/CloudservicesSphinxSearchd.vue'),
        },
        { path: ':pathMatch(.*)+', component: sphinxStatus },
      ],
    },
    {
      path: '/cloudservices/imunify',
      component: () => import('./imunify/CloudservicesImunifySectionPage.vue'),
      children: [
        { path: '', name: 'imunify', redirect: { name: 'imunify-aibolit' } },
        {
          path: 'aibolit',
          name: 'imunify-aibolit',
          component: () => import('./imunify/scanner/CloudservicesImunifyScanner.vue'),
        },
        {
          path: 'antivirus',
          name: 'imunify-antivirus',
          component: () => import('./imunify/antivirus/CloudservicesImunifyAntivirus.vue'),
        },
        {
          path: ':siteId/reports',
          name: 'imunify-reports',
          props: true,
          component: () => import('./imunify/scanner/CloudservicesImunifyReports.vue'),
        },
      ],
    },
  ],
  bannerDialogs: { openAntivirusModal: () => import('./imunify/antivirus/HeaderHealDialog.vue') },
})
