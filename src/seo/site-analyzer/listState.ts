import { shallowReactive } from 'vue'
import type { AnalysisStatus, FactorId, PageOrderKey } from '@/service-definitions/siteAnalyzer.v2'

export interface Sort<Key> {
  sortBy: Key
  sortOrder: 'asc' | 'desc'
}
export interface PagesSettings {
  sort: Sort<PageOrderKey>
  filters: { filterBy: 'all' | 'PASSED' | 'FAILED' | 'WARNING'; filterByFactor?: FactorId }
}
export interface DatesSettings {
  sort: Sort<'STARTED_AT'>
  filters: { filterByStatus: 'all' | AnalysisStatus }
}

const defaultPages: PagesSettings = {
  sort: { sortBy: 'LAST_ANALYSIS_STARTED_AT', sortOrder: 'desc' },
  filters: { filterBy: 'all' },
}
const defaultDates: DatesSettings = {
  sort: { sortBy: 'STARTED_AT', sortOrder: 'desc' },
  filters: { filterByStatus: 'all' },
}

const state = shallowReactive({
  domains: { sortBy: 'FQDN', sortOrder: 'desc' } as Sort<'FQDN'>,
  pages: shallowReactive(new Map<string, PagesSettings>()),
  dates: shallowReactive(new Map<string, DatesSettings>()),
})

const pageState = (domainId: string) => state.pages.get(domainId) ?? defaultPages
const dateState = (pageId: string) => state.dates.get(pageId) ?? defaultDates

/** Order and filters of the three lists. They last as long as the application runs, whoever is signed in. */
export const useSiteAnalyzerListState = () => ({
  state,
  pageState,
  dateState,
  setDomainState: (sort: Partial<Sort<'FQDN'>>) => void (state.domains = { ...state.domains, ...sort }),
  setPageState(domainId: string, change: { sort?: Sort<PageOrderKey>; filters?: Partial<PagesSettings['filters']> }) {
    const { sort, filters } = pageState(domainId)
    state.pages.set(domainId, { sort: change.sort ?? sort, filters: { ...filters, ...change.filters } })
  },
  setDateState: (pageId: string, change: Partial<DatesSettings>) =>
    void state.dates.set(pageId, { ...dateState(pageId), ...change }),
})
