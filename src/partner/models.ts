/** The partner's records as the screens show them. */
import { formatDate } from '@/core/text/dates'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import type * as wire from '@/service-definitions/partner.v1'

export const mapPartnerInfo = (info: wire.PartnerInfo) => ({
  partnerBalance: info.partner_balance ?? 0,
  sumPayouts: info.sum_payouts ?? 0,
  referralCount: info.referral_count ?? 0,
  referralCountActive: info.referral_count_active ?? 0,
})

export type PartnerInfo = ReturnType<typeof mapPartnerInfo>

export interface PartnerContract {
  url: string
  statusIsNotSigned: boolean
  statusIsSignedWithoutBankDetails: boolean
}

export type PartnerRate = Record<'virtualPercent' | 'vipPercent' | 'vpsPercent' | 'bitrixPercent', number>

/** The newest payout or transaction. */
export const mapLastEntry = (entry?: { created_at?: string; amount?: number }) =>
  entry && { createdAt: entry.created_at ?? '', amount: entry.amount ?? 0 }

export type LastEntry = ReturnType<typeof mapLastEntry>

/** What the overview tells beside the summary. */
export interface PartnerFacts {
  contractIsNotSigned: boolean
  partnerRate: PartnerRate
  lastTransaction: LastEntry
  lastPayoutOrder: LastEntry
}

/** Screens count pages from 1. */
export const toPagination = (page: number, pageSize: number) => ({ page: Math.max(0, page - 1), page_size: pageSize })

export const toUnicodeSiteUrl = (address: string) =>
  address.replace(/^(https?:\/\/)([^/]*)/, (_, scheme: string, host: string) => scheme + toShownName(host))

export const withSiteScheme = (address: string) => (/^https?:\/\//.test(address) ? address : `http://${address}`)

const siteAddress =
  /^(https?:\/\/)?([a-zA-Z0-9а-яА-Я\-_.]{2,254}\.)?[a-zA-Z0-9а-яА-Я\-_.]{2,254}\.[a-zA-Z0-9а-яА-Я\-_.]{2,30}\/?$/

export const validateSiteAddress = (address: unknown) =>
  siteAddress.test(String(address ?? '').trim()) || t('Неверно указан адрес сайта')

export const mapReferralSite = (site: wire.ReferralSite) => ({
  id: site.id ?? 0,
  hostname: site.hostname ?? '',
  hostnamePretty: toUnicodeSiteUrl(site.hostname ?? ''),
  validated: site.validated ?? false,
  addedAt: site.added_at ?? '',
  formattedDate: formatDate(site.added_at, 'dd.MM.yy HH:mm:ss'),
  hash: site.hash ?? '',
})

export type ReferralSite = ReturnType<typeof mapReferralSite>

export const mapReferral = (referral: wire.Referral) => ({
  id: referral.id ?? 0,
  login: referral.login ?? '',
  blocked: referral.blocked ?? false,
  payments: referral.payments ?? 0,
  profit: referral.profit ?? 0,
  registeredAt: referral.registered_at ?? '',
  registeredAtPretty: formatDate(referral.registered_at, 'dd.MM.yy'),
  status: referral.blocked ? t('заблокированный') : t('активный'),
})

export function describeTransaction({ type = 'ADD', operation = 'HOSTING' }: wire.Transaction) {
  if (type === 'HOLD') return t('Обрабатывается вручную')
  if (type !== 'ADD' && type !== 'DEL') return ''
  if (operation === 'DOMAIN') return t('Оплата домена')
  if (operation === 'VPS') return t('Оплата облачных сервисов')
  if (type === 'DEL') return operation === 'VOIP' ? t('Оплата услуг телефонии') : t('Оплата доп. услуг')
  const credited: Partial<Record<typeof operation, string>> = {
    HOSTING: t('Проведен автоматически'),
    BONUS: t('Бонусный платеж'),
    BLOCKED: t('Платеж не зачислен'),
    PARKING: t('Платеж не зачислен'),
    BY_HAND: t('Обработан оператором'),
    VOIP: t('Отчисл. за усл. телефонии'),
  }
  return credited[operation] ?? t('Оплата прочих услуг')
}

export const mapTransaction = (transaction: wire.Transaction) => ({
  id: transaction.id ?? 0,
  transactionId: transaction.transaction_id ?? '',
  referralLogin: transaction.referral_login ?? '',
  createdAt: transaction.created_at ?? '',
  createdAtPretty: formatDate(transaction.created_at, 'dd.MM.yy'),
  percent: transaction.percent ?? 0,
  amount: transaction.amount ?? 0,
  profit: transaction.profit ?? 0,
  description: describeTransaction(transaction),
  typeIsAdd: (transaction.type ?? 'ADD') === 'ADD',
  typeIsDel: transaction.type === 'DEL',
  operationIsBlocked: transaction.operation === 'BLOCKED',
  operationIsParking: transaction.operation === 'PARKING',
  operationIsDomain: transaction.operation === 'DOMAIN',
  operationIsOther: transaction.operation === 'OTHER',
})

export type Transaction = ReturnType<typeof mapTransaction>

/** A day without clicks comes without a number. */
export const mapChartPoints = (points: wire.ChartPoint[] = []) =>
  points.map(({ date = '', value = 0 }) => ({ date, value }))

export type ChartPoints = ReturnType<typeof mapChartPoints>

const mapFigures = ({ hits = 0, registrations = 0, profit = 0 }: wire.TrafficFigures) => ({
  hits,
  registrations,
  profit,
})

export type TrafficFigures = ReturnType<typeof mapFigures>

export const mapTrafficSource = (source: wire.TrafficSource, uid: number) => ({
  uid,
  hostname: source.hostname ?? '',
  hostnamePretty: toUnicodeSiteUrl(source.hostname ?? ''),
  ...mapFigures(source),
  hasLink: /^http/i.test(source.hostname ?? ''),
  pages: (source.page ?? []).map((page) => ({ page: page.page ?? '', ...mapFigures(page) })),
})

export type TrafficSource = ReturnType<typeof mapTrafficSource>
