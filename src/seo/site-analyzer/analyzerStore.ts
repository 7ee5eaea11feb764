import { computed } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { accept, isRefusal, type RefusalTable, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { matchesSearch } from '@/core/text/search'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import { asciiHost, generalFailure } from '@/seo'
import {
  AnalyzerServiceHttpClient,
  PlanServiceHttpClient,
  ScheduleServiceHttpClient,
  SettingsServiceHttpClient,
  type BillingSummary,
  type DomainEntry,
  type DomainPage,
  type Factor,
  type Page,
  type PageAnalysis,
  type PageAnalysisSummary,
  type ScheduleInterval,
  type StartErrorCode,
} from '@/service-definitions/siteAnalyzer.v2'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { hostOf } from './common/analysis'
import { analysesRequest, noRows, pagesRequest, rowsOf, sitesRequest } from './requests'
import type { AnalysesParams, PagesParams, Rows, SitesParams } from './requests'

export interface CheckOrder {
  url: string
  interval: ScheduleInterval
}
interface History extends Rows<PageAnalysisSummary> {
  page?: Page
  /** When the page's first and last analysis ended. */
  span?: { first?: string; last?: string }
}

const startRefusals = (): RefusalTable<StartErrorCode> => ({
  ALREADY_PROCESSING: { text: t('Анализ для данного сайта уже находится в процессе'), field: 'url' },
  INVALID_URL: { text: t('Адрес домена некорректен'), field: 'url' },
})

const toBillingSummary = (reply: Partial<BillingSummary>): BillingSummary => ({
  remaining_free_domain_checks: Number(reply.remaining_free_domain_checks ?? 0),
  domain_analysis_rate: Number(reply.domain_analysis_rate ?? 0),
  page_limit_per_domain: Number(reply.page_limit_per_domain ?? 0),
})

/** A refused read leaves what is shown; with nothing to show it is a failure, and must not pass for an empty list. */
const readInto = <Data>(resource: { isLoaded: boolean }, request: Promise<{ data?: Data; error?: { code: string } }>) =>
  unlessRefused(request).catch((refusal: unknown): { data?: Data } => {
    if (isRefusal(refusal, 'NOT_FOUND') || (isRefusal(refusal) && resource.isLoaded)) return {}
    throw refusal
  })

export const useSiteAnalyzerStore = defineTopicStore('site-analyzer', (topic) => {
  const analyzer = createServiceClient(AnalyzerServiceHttpClient)
  const settings = createServiceClient(SettingsServiceHttpClient)

  const billing = topic.resource({
    empty: () => toBillingSummary({}),
    read: (options) =>
      createServiceClient(PlanServiceHttpClient).getCustomerBillingSummary({}, options).then(toBillingSummary),
  })

  const sites: Resource<Rows<DomainEntry> & { running: number }, SitesParams> = topic.resource({
    empty: () => ({ ...noRows<DomainEntry>(), running: 0 }),
    keepsDataBetweenKeys: true,
    async read(options, params: SitesParams) {
      const [rows, statuses] = await Promise.all([
        /\P{ASCII}/u.test(params.filter)
          ? findSites(params, options)
          : readInto(sites, analyzer.listDomains(sitesRequest(params), options)).then(({ data }) =>
              rowsOf(data, sites.data),
            ),
        ifSoon(analyzer.getDomainsStatuses({}, options)),
      ])
      const shown = rows.items.filter(({ summary }) => summary?.status === 'PROCESSING').length
      const running = statuses?.data?.items?.find(({ status }) => status === 'PROCESSING')?.count ?? 0
      return { ...rows, running: statuses?.data ? Number(running) : shown }
    },
  })

  const site: Resource<DomainEntry | undefined, string> = topic.resource({
    empty: (): DomainEntry | undefined => undefined,
    async read(options, domain_id: string) {
      const { data } = await readInto(site, analyzer.getDomain({ domain_id }, options))
      return data ?? site.data
    },
  })

  const pages: Resource<Rows<DomainPage> & { factors: Factor[] }, PagesParams> = topic.resource({
    empty: () => ({ ...noRows<DomainPage>(), factors: [] as Factor[] }),
    keepsDataBetweenKeys: true,
    async read(options, params: PagesParams) {
      const { data } = await readInto(pages, analyzer.listDomainPages(pagesRequest(params), options))
      return { ...rowsOf(data, pages.data), factors: data?.factors ?? [] }
    },
  })

  const history: Resource<History, AnalysesParams> = topic.resource({
    empty: (): History => noRows(),
    keepsDataBetweenKeys: true,
    async read(options, params: AnalysesParams): Promise<History> {
      const { data } = await readInto(history, analyzer.listPageAnalyses(analysesRequest(params), options))
      const { first_analysis: first, last_analysis: last } = data ?? {}
      const span = first && last && data?.items?.length ? { first: first.updated_at, last: last.updated_at } : undefined
      return { ...rowsOf(data, history.data), page: data?.page ?? history.data.page, span: history.data.span ?? span }
    },
  })

  const analysis: Resource<PageAnalysis | undefined, { page_id: string; analysis_id: string }> = topic.resource({
    empty: (): PageAnalysis | undefined => undefined,
    async read(options, ids: { page_id: string; analysis_id: string }) {
      const { data } = await readInto(analysis, analyzer.getPageAnalysis(ids, options))
      return data ?? analysis.data
    },
  })

  /** Whether the banner of next steps is shown. */
  const nextSteps = topic.resource({
    empty: () => false,
    async read(options) {
      const data = await accept(settings.getCustomerSettings({}, options), 'data')
      const setting = data.settings?.find(({ type }) => type === 'SHOW_NEXT_STEPS_BANNER')
      return !setting || Boolean(setting.bool_value)
    },
  })

  const hideNextSteps = () =>
    nextSteps.change(
      () => {
        const setting = { type: 'SHOW_NEXT_STEPS_BANNER', bool_value: false } as const
        return unlessRefused(settings.setCustomerSetting({ setting }, noInvalidateOptions()))
      },
      { show: () => false },
    )

  const validate = (url: string) => unlessRefused(analyzer.validateAnalysis({ url }), startRefusals(), generalFailure())

  /** On all pages of the list. */
  async function readAllSites(params: Omit<SitesParams, 'page'>, options: RequestOptions) {
    const all: DomainEntry[] = []
    let pageCount = 1
    for (let page = 0; page < pageCount; page++) {
      const request = sitesRequest({ ...params, page })
      const { data } = await readInto({ isLoaded: false }, analyzer.listDomains(request, options))
      all.push(...(data?.items ?? []))
      pageCount = data?.pagination?.pages_total ?? 1
    }
    return all
  }

  /** By what the list shows. The back end keeps "xn--…", in which no part of a Cyrillic name can be found. */
  async function findSites({ filter, ...sort }: SitesParams, options: RequestOptions): Promise<Rows<DomainEntry>> {
    const all = await readAllSites({ ...sort, filter: '' }, options)
    return { items: all.filter((entry) => matchesSearch(hostOf(entry), filter)), pageCount: 1 }
  }

  /** The site with that address, if it was ever checked. The list can only be searched for a part of its name. */
  async function findSite(url: string) {
    const filter = asciiHost(url)
    const all = await readAllSites({ filter, sortBy: 'FQDN', sortOrder: 'asc' }, freshReadOptions())
    return all.find(({ domain }) => asciiHost(domain?.url?.host) === filter)
  }

  /** A site tells only its last check, which is known by its start. A cancelled one is none that was ordered. */
  const sendCheck = createOnce<CheckOrder, { id?: string; domain_id: string }>({
    order: ({ url }) => `audit ${asciiHost(url)}`,
    async create({ url, interval }) {
      const request = { url, options: { schedule_interval: interval } }
      const sent = analyzer.runAnalysis(request, noInvalidateOptions())
      const started = accept(sent, 'data', startRefusals(), generalFailure())
      return { domain_id: await accept(started, 'domain_id', {}, generalFailure()) }
    },
    async find({ url }) {
      const { domain, summary } = (await findSite(url)) ?? {}
      if (!domain?.domain_id || !summary?.started_at || summary.status === 'CANCELLED') return []
      return [{ id: summary.started_at, domain_id: domain.domain_id }]
    },
  })

  /** Spends money or a free check. The result is the site's id. */
  async function run(order: CheckOrder) {
    // Not inside `change`: who has left the section, which empties the list, must still learn how the order went.
    const { domain_id } = await topic.unlessLeft(sendCheck(order))
    sites.change(async () => {}).catch(GlobalErrorHandler.handleError)
    return domain_id
  }

  async function cancel(domain_id: string) {
    const send = () => accept(analyzer.cancelLastAnalysis({ domain_id }, noInvalidateOptions()), 'data')
    async function isCancelled() {
      const { data } = await analyzer.getDomain({ domain_id }, freshReadOptions())
      return data?.summary?.status === 'CANCELLED'
    }
    await sites.change(() => attempt(send, { done: isCancelled }))
    if (site.key === domain_id) await Promise.all([site.refresh(), pages.refresh()])
  }

  async function saveSchedule(domain_id: string, interval: ScheduleInterval) {
    const withSchedule = (entry: DomainEntry, saved: Pick<NonNullable<DomainEntry['domain']>, 'schedule'>) =>
      entry.domain?.domain_id === domain_id ? { ...entry, domain: { ...entry.domain, ...saved } } : entry
    const schedules = createServiceClient(ScheduleServiceHttpClient)
    const request = { domain_id, interval }
    const send = async () => ({
      schedule: (await accept(schedules.manageSchedule(request, noInvalidateOptions()), 'data')).schedule,
    })
    const saved = await sites.change(send, {
      show: (list, reply) => ({ ...list, items: list.items.map((entry) => withSchedule(entry, reply)) }),
    })
    // Tells the site's page in other tabs, too.
    await site.change(async () => saved, { show: (entry, reply) => entry && withSchedule(entry, reply) })
  }

  return {
    billing,
    billingSummary: computed(() => billing.data),
    sites,
    site,
    pages,
    history,
    analysis,
    nextSteps,
    hideNextSteps,
    validate,
    run,
    cancel,
    saveSchedule,
  }
})
