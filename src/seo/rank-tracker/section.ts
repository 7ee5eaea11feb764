import type { RouteLocation } from 'vue-router'
import { defineSection } from '@/shell/sections/defineSection'
import { allDomains, rootPath } from './paths'
import { texts } from './texts'

// The pages are kept alive. A hidden one still hears the route, but gets no new props.
const domainOf = ({ query: { domainId } }: RouteLocation) => ({
  domainId: (typeof domainId === 'string' && domainId) || allDomains,
})

export default defineSection({
  texts,
  routes: [
    {
      path: rootPath,
      component: () => import('./CloudservicesRankTrackerSection.vue'),
      children: [
        { path: '', name: 'rank-tracker-index', component: () => import('./wizard/CloudservicesRankTrackerIndex.vue') },
        {
          path: 'domains',
          name: 'rank-tracker-domains',
          component: () => import('./list/CloudservicesRankTrackerDomainsList.vue'),
        },
        {
          path: 'domains/competitors',
          name: 'rank-tracker-domains-competitors',
          component: () => import('./competitors/CloudservicesRankTrackerDomainsCompetitorsList.vue'),
          props: domainOf,
        },
        {
          path: 'domains/competitors/:id',
          name: 'rank-tracker-domains-competitors-id',
          component: () => import('./competitors/CloudservicesRankTrackerDomainsCompetitorsIntersectionsList.vue'),
          props: (route) => ({ ...domainOf(route), competitorId: route.params.id }),
        },
        {
          path: 'domains/:domainId',
          name: 'rank-tracker-domains-id',
          component: () => import('./domain/CloudservicesRankTrackerDomainPage.vue'),
          props: true,
        },
        {
          path: 'plans',
          name: 'rank-tracker-plans',
          component: () => import('./plans/CloudservicesRankTrackerPlansIndex.vue'),
        },
      ],
    },
  ],
})
