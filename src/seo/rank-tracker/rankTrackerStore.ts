import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { RefusalError, unlessRefused } from '@/core/errors/refusals'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { clearApiCache } from '@/core/transport/apiConfig'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import { asciiHost, warnOfFailure } from '@/seo'
import {
  PlanServiceHttpClient,
  TrackerServiceHttpClient,
  type CreateDomainRequest,
  type RankTrackerBillingSummary,
  type TopCompetitors,
  type TrackedDomain,
  type TrackedKeyword,
} from '@/service-definitions/rankTracker.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { multiplyPrice, type Cost } from '@/uikit/text/prices'
import { isBeingChecked } from './common/positions'
import { dataOf } from './refusals'

interface DomainList {
  domains?: TrackedDomain[]
  total_keywords?: number
  top_competitors?: TopCompetitors
}
interface DomainDetails {
  domain?: TrackedDomain
  keywords: TrackedKeyword[]
  top_competitors?: TopCompetitors
}

const named = (domain: TrackedDomain) => ({ ...domain, host: toShownName(domain.host ?? '') })

/** The tracked domains, the one that is open, and what checks cost. */
export const useRankTrackerStore = defineTopicStore('rank-tracker', (topic) => {
  const service = createServiceClient(TrackerServiceHttpClient)

  const summary = topic.resource<RankTrackerBillingSummary>({
    empty: () => ({}),
    read: (options) => createServiceClient(PlanServiceHttpClient).getCustomerBillingSummary({}, options),
  })
  const billingSummary = computed(() => ({
    daily_rate: summary.data.daily_rate ?? 0,
    keyword_check_rate: summary.isLoaded ? (summary.data.keyword_check_rate ?? 0) : undefined,
    max_position: summary.data.max_position ?? 50,
    remaining_free_checks: Number(summary.data.remaining_free_checks ?? 0),
  }))
  const refreshRankTrackerBillingSummary = () => summary.load().catch(warnOfFailure)
  /** The price of one check of so many keywords, without regard to free checks. */
  const costOf = (keywords: number) => multiplyPrice(billingSummary.value.keyword_check_rate, keywords)
  /** What a check takes at once: the free ones go first. */
  const chargeFor = (keywords: number) => costOf(Math.max(0, keywords - billingSummary.value.remaining_free_checks))
  /** The price of keywords that are checked at once, and then perhaps every day. */
  const priceOf = (keywords: number, isDaily?: boolean): Cost => ({
    now: chargeFor(keywords),
    ...(isDaily && { day: costOf(keywords) }),
  })

  async function readList(options = freshReadOptions()) {
    const { domains, ...rest } = await dataOf(service.listDomains({}, options))
    return { ...rest, domains: domains?.map(named) }
  }
  const domainList = topic.resource<DomainList>({ empty: () => ({}), read: readList })
  const domains = computed(() => domainList.data.domains ?? [])

  async function readDomain(domain_id: string, options = freshReadOptions()): Promise<DomainDetails> {
    const { domain, keywords = [], ...rest } = await dataOf(service.getDomain({ domain_id }, options), 'domain')
    return { ...rest, domain: domain && named(domain), keywords }
  }
  /** Empty while no domain's page is shown. */
  const details = topic.resource<DomainDetails, string>({
    empty: () => ({ keywords: [] }),
    read: (options, domainId) => readDomain(domainId, options),
  })

  const isTopCompetitorsReferenceVisible = topic.state<boolean | null>(() => null)
  async function fetchTopCompetitorsReferenceVisibility() {
    const { data } = await service.getCustomerSettings({})
    const setting = data?.settings?.find(({ type }) => type === 'SHOW_COMPETITORS_INFO_HINT')
    if (data) isTopCompetitorsReferenceVisible.value = !setting || Boolean(setting.bool_value)
  }
  async function hideTopCompetitorsReference() {
    const setting = { type: 'SHOW_COMPETITORS_INFO_HINT', bool_value: false } as const
    await service.setCustomerSetting({ setting }, noInvalidateOptions())
    await clearApiCache({ extraCacheKey: TrackerServiceHttpClient.getCustomerSettingsCacheKey })
    isTopCompetitorsReferenceVisible.value = false
  }

  /** Every change shows in the list, on the domain's page and in the price. */
  async function change(send: (options: RequestOptions) => Promise<unknown>) {
    const sent = summary.change(() => domainList.change(() => send(noInvalidateOptions())), { reload: false })
    // Not around it: who has left the domain's page, which empties `details`, must still learn how the order went.
    await Promise.all([sent, details.change(() => sent).catch(() => {})])
    void refreshRankTrackerBillingSummary()
  }

  /** The price, the free checks, which another tab may have spent, and the keywords that are paid for one by one. */
  const ensurePriceOf = (domain_id: string) =>
    Promise.all([summary.load(), details.key === domain_id ? details.ensureFresh(domain_id) : domainList.ensureFresh()])

  /** The domain's keywords, also for a dialog above the list, where they are not loaded. */
  const readKeywords = async (domain_id: string) =>
    (details.key === domain_id ? details.data : await readDomain(domain_id)).keywords.map(({ keyword = '' }) => keyword)

  async function validateDomain(host: string) {
    const request = service.validateDomain({ host })
    const refusal = { _: { text: t('Введите корректный домен'), field: 'fqdn' } }
    await unlessRefused(request, () => new RefusalError('_', refusal))
  }

  const sendDomain = createOnce({
    order: ({ host }) => `tracked site ${host}`,
    async create(request: CreateDomainRequest) {
      const { domain } = await dataOf(service.createDomain(request, noInvalidateOptions()))
      return { id: domain?.domain_id ?? '' }
    },
    find: async ({ host, search_engine }) =>
      ((await readList()).domains ?? [])
        .filter((domain) => asciiHost(domain.host) === asciiHost(host) && domain.search_engine === search_engine)
        .map(({ domain_id }) => ({ id: domain_id })),
  })
  /** Gives the domain's id, if that is told. */
  async function createDomain(request: CreateDomainRequest) {
    const { id } = await domainList.change(() => sendDomain(request))
    void refreshRankTrackerBillingSummary()
    return id
  }

  async function removeDomain(domain_id: string) {
    const isOther = (domain: TrackedDomain) => domain.domain_id !== domain_id
    const send = () => dataOf(service.removeDomain({ domain_id }, noInvalidateOptions()), 'deleted')
    const isGone = async () => ((await domainList.lookUp()).domains ?? []).every(isOther)
    await domainList.change(() => attempt(send, { done: isGone }), {
      show: (list) => ({ ...list, domains: list.domains?.filter(isOther) }),
      reload: true,
    })
    void refreshRankTrackerBillingSummary()
  }

  const setDailyChecks = (domain_id: string, enabled: boolean) =>
    change((options) =>
      dataOf(service.setDomainDailyChecksState({ domain_id, enabled }, options), 'daily_checks_state'),
    )

  function trackDomainOnce(domain_id: string) {
    // Keywords that were being checked before prove nothing of this order. It has all of them checked.
    const wasRunning = details.key === domain_id ? isBeingChecked(details.data.keywords) : undefined
    async function isStarted() {
      const { keywords } = await readDomain(domain_id)
      if (wasRunning === undefined) return keywords.length > 0 && keywords.every((keyword) => isBeingChecked([keyword]))
      return !wasRunning && isBeingChecked(keywords)
    }
    return change((options) =>
      attempt(() => dataOf(service.trackDomainOnce({ domain_id }, options), 'data'), {
        order: `position check ${domain_id}`,
        done: isStarted,
        // A small one may have been made by the time that its reply is missed, and then nothing shows it.
        doubt: t(
          'Ответ сервера не получен: проверка могла начаться. Прежде чем запускать её снова, посмотрите на позиции',
        ),
      }),
    )
  }

  /** None of them may be tracked yet. */
  function addKeywords(domain_id: string, keywords: string[]) {
    async function areTracked() {
      const tracked = new Set((await readDomain(domain_id)).keywords.map(({ keyword }) => keyword?.toLowerCase()))
      return keywords.every((keyword) => tracked.has(keyword.toLowerCase()))
    }
    return change((options) =>
      attempt(() => dataOf(service.addKeywords({ domain_id, keywords }, options)), {
        done: areTracked,
      }),
    )
  }

  const removeKeyword = (keyword_id: string) =>
    change((options) =>
      attempt(() => dataOf(service.removeKeyword({ keyword_id }, options), 'deleted'), {
        done: async () =>
          (await details.lookUp(details.key!)).keywords.every((other) => other.keyword_id !== keyword_id),
      }),
    )

  return {
    summary,
    billingSummary,
    refreshRankTrackerBillingSummary,
    costOf,
    chargeFor,
    priceOf,
    ensurePriceOf,
    readKeywords,
    domainList,
    domains,
    totalKeywords: computed(() => domainList.data.total_keywords ?? 0),
    topCompetitors: computed(() => domainList.data.top_competitors),
    /** The section has just fetched them: the list need not ask again. */
    canReuseDomainsOnNextListOpen: topic.state(() => false),
    fetchDomains: () => domainList.load(),
    details,
    isTopCompetitorsReferenceVisible,
    fetchTopCompetitorsReferenceVisibility,
    hideTopCompetitorsReference,
    validateDomain,
    createDomain,
    removeDomain,
    setDailyChecks,
    trackDomainOnce,
    addKeywords,
    removeKeyword,
  }
})
