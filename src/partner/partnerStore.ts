import { computed } from 'vue'
import { accept, ifNotFound, type RefusalTable } from '@/core/errors/refusals'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  PartnerServiceHttpClient,
  PayoutServiceHttpClient,
  type AddSiteErrorCode,
  type CheckSiteErrorCode,
} from '@/service-definitions/partner.v1'
import { defineTopicStore } from '@/session/topicStore'
import {
  mapChartPoints,
  mapLastEntry,
  mapPartnerInfo,
  mapReferralSite,
  mapTrafficSource,
  toPagination,
  type PartnerContract,
  type PartnerRate,
  type ReferralSite,
} from './models'

const addRefusals = (): RefusalTable<AddSiteErrorCode> => ({
  SITE_ALREADY_EXISTS: { text: t('Сайт уже существует на данном аккаунте'), field: 'hostname' },
  SITE_CANNOT_BE_ADDED: { text: t('Сайт не может быть добавлен в партнерскую систему'), field: 'hostname' },
  WRONG_HOSTNAME_FORMAT: { text: t('Неправильный формат адреса сайта'), field: 'hostname' },
})

const checkRefusals = (): RefusalTable<CheckSiteErrorCode> => ({
  UNAVAILABLE_SITE: t('Не можем получить доступ к этому сайту'),
  UNAVAILABLE_FILE: t('Контрольный файл не найден на сайте'),
  WRONG_FILE_FORMAT: t('Не удается загрузить контрольный файл с сайта'),
  UNEXPECTED_SITE_RESPONSE: t('При запросе к сайту произошла неизвестная ошибка'),
})

export const fresh = (signal?: AbortSignal) => ({ ...freshReadOptions(), signal })

const period = (from: Date, to: Date) => ({
  date_interval: { date_from: formatDate(from, 'yyyy-MM-dd'), date_to: formatDate(to, 'yyyy-MM-dd') },
})

/** Keeps the partner's summary and sites. All else is only fetched, for the screen that asks. */
export const usePartnerStore = defineTopicStore('partner', (topic) => {
  const service = createServiceClient(PartnerServiceHttpClient)
  const payouts = createServiceClient(PayoutServiceHttpClient)
  let sourceCount = 0

  const summary = topic.resource({
    empty: () => mapPartnerInfo({}),
    read: async (options) => mapPartnerInfo(await service.getInfo({}, options)),
  })
  const sites = topic.resource({
    empty: (): ReferralSite[] => [],
    read: async (options) => ((await service.getSiteList({}, options)).site ?? []).map(mapReferralSite),
  })

  async function loadPartnerContract(signal?: AbortSignal): Promise<PartnerContract> {
    const { url = '', status = 'NOT_SIGNED' } = await service.getContract({}, fresh(signal))
    return {
      url,
      statusIsNotSigned: status === 'NOT_SIGNED',
      statusIsSignedWithoutBankDetails: status === 'SIGNED_WITHOUT_BANK_DETAILS',
    }
  }

  async function loadPartnerRate(signal?: AbortSignal): Promise<PartnerRate> {
    const rate = await service.getRate({}, { signal })
    return {
      virtualPercent: rate.virtual_percent ?? 0,
      vipPercent: rate.vip_percent ?? 0,
      vpsPercent: rate.vps_percent ?? 0,
      bitrixPercent: rate.bitrix_percent ?? 0,
    }
  }

  async function loadLastBalanceTransaction(signal?: AbortSignal) {
    const search = { scope: { only_balance_related: {} }, pagination: toPagination(1, 1) }
    return mapLastEntry((await service.findTransactions(search, fresh(signal))).transaction?.[0])
  }

  const loadLastPayout = async (signal?: AbortSignal) =>
    mapLastEntry((await payouts.findPayoutOrders({ pagination: toPagination(1, 1) }, fresh(signal))).payout_order?.[0])

  const loadReferrals = async (signal?: AbortSignal) =>
    (await service.getReferralList({}, fresh(signal))).referral ?? []

  /** Clients that have transactions: for them an empty reply is a failure, since it would take the other pages away. */
  const payers = topic.state(() => new Set<string | undefined>())

  async function loadTransactions(page: number, pageSize: number, referralLogin?: string, signal?: AbortSignal) {
    const scope = referralLogin ? { by_referral: { identifier: referralLogin } } : {}
    const pagination = toPagination(page, pageSize)
    const options = { ...fresh(signal), refusesEmpty: payers.value.has(referralLogin) }
    const reply = await service.findTransactions({ scope, pagination }, options)
    if (reply.transaction?.length) payers.value.add(referralLogin)
    return { transactions: reply.transaction ?? [], totalSize: reply.pagination?.total ?? 0 }
  }

  async function loadTrafficChart(from: Date, to: Date, signal?: AbortSignal) {
    const reply = await service.getTrafficChart(period(from, to), fresh(signal))
    return { hit: mapChartPoints(reply.hit), registration: mapChartPoints(reply.registration) }
  }

  async function loadMoneyChart(from: Date, to: Date, signal?: AbortSignal) {
    const reply = await service.getMoneyChart(period(from, to), fresh(signal))
    return {
      total: mapChartPoints(reply.total),
      oldReferral: mapChartPoints(reply.old_referral),
      newReferral: mapChartPoints(reply.new_referral),
    }
  }

  async function loadTrafficDetails(from: Date, to: Date, fromLink: boolean, fromSite: boolean, signal?: AbortSignal) {
    const request = { ...period(from, to), from_link: fromLink, from_site: fromSite }
    const { source = [] } = await service.getTrafficDetails(request, fresh(signal))
    return source.map((found) => mapTrafficSource(found, ++sourceCount))
  }

  const addReferralSite = (hostname: string) =>
    sites.change(async () => mapReferralSite(await accept(service.addSite({ hostname }), 'site', addRefusals())), {
      show: (all, added) => [...all.filter(({ id }) => id !== added.id), added],
    })

  const checkReferralSite = (siteId: number) =>
    sites.change(() => accept(service.checkSite({ site_id: siteId }), 'success', checkRefusals()), {
      show: (all) => all.map((site) => (site.id === siteId ? { ...site, validated: true } : site)),
    })

  const removeReferralSite = (siteId: number) =>
    sites.change(() => service.removeSite({ site_id: siteId }).catch(ifNotFound()), {
      show: (all) => all.filter(({ id }) => id !== siteId),
    })

  return {
    summary,
    partnerInfo: computed(() => summary.data),
    /** The header asks for it with every page. */
    loadPartnerInfo: () => summary.ensureFresh(),
    sites,
    referralSites: computed(() => sites.data),
    loadReferralSites: () => sites.load(),
    addReferralSite,
    checkReferralSite,
    removeReferralSite,
    loadPartnerContract,
    loadPartnerRate,
    loadLastBalanceTransaction,
    loadLastPayout,
    loadReferrals,
    loadTransactions,
    loadTrafficChart,
    loadMoneyChart,
    loadTrafficDetails,
  }
})
