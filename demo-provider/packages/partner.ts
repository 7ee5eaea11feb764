import { randomBytes } from 'node:crypto'
import {
  PartnerServiceHttpClient,
  PayoutServiceHttpClient,
  type PayoutOrder,
  type Search,
  type TrafficSource,
} from '@/service-definitions/partner.v1'
import { customer, money } from '../account/customer'
import { partner, walletNumber } from '../account/partner'
import { transferDocument } from '../account/transferDocument'
import { dayMs } from '../server/dates'
import { implement, implementOpenPath, implementPath, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import { toolPage } from '../server/toolPage'
import { nextId, type World } from '../server/world'

const minAmount = 100
const walletPage = '/files/wallet/authorize'

const pageOf = <Row>(rows: Row[], { page, page_size }: Search['pagination']) =>
  rows.slice(page * page_size, (page + 1) * page_size)

/** A point for each day of the period; the same day always has the same value. */
function line(world: World, { query }: Call, valueOf: (wave: number) => number) {
  if (!partner(world).referrals.length) return []
  const [from, to] = ['date_from', 'date_to'].map((end) => Date.parse(query.get(`date_interval.${end}`) ?? '') / dayMs)
  return Array.from({ length: to - from + 1 }, (_, index) => ({
    date: new Date((from + index) * dayMs).toISOString().slice(0, 10),
    value: Math.round(valueOf(2 + Math.sin((from + index) / 5) + Math.sin((from + index) * 1.7) / 2)),
  }))
}

const source = (hostname: string, pages: string[], hits: number): TrafficSource => ({
  hostname,
  hits: hits * pages.length,
  registrations: pages.length,
  profit: hits * pages.length * 4,
  page: pages.map((page) => ({ page, hits, registrations: 1, profit: hits * 4 })),
})

const byLink = [
  source('https://forum.example', ['https://forum.example/hosting/412', 'javascript:alert(1)'], 96),
  source('Прямые переходы', ['/vip'], 41),
]
const bySite = [
  source('https://blog.example', ['https://blog.example/', 'https://blog.example/my-hosting'], 310),
  source('http://xn--e1afmkfd.xn--p1ai', ['http://xn--e1afmkfd.xn--p1ai/'], 12),
]

const partnerService = implement(PartnerServiceHttpClient, {
  getInfo(_, world) {
    const { balance, payouts, referrals } = partner(world)
    return {
      partner_balance: balance,
      sum_payouts: payouts.reduce((sum, { status, amount = 0 }) => sum + (status === 'DONE' ? amount : 0), 0),
      referral_count: referrals.length,
      referral_count_active: referrals.filter(({ blocked }) => !blocked).length,
    }
  },
  getContract: (_, world) => ({ url: 'https://zorun.example/partner-contract.pdf', status: partner(world).contract }),
  getRate: () => ({ virtual_percent: 40, vip_percent: 40, vps_percent: 20 }),
  getReferralList: (_, world) => ({ referral: partner(world).referrals }),
  findTransactions({ scope, pagination }, world, call) {
    const { referrals, transactions } = partner(world)
    const client = scope.by_referral?.identifier
    if (client && !referrals.some(({ login }) => login === client)) call.fail(404)
    const found = transactions
      .filter(({ referral_login }) => !client || referral_login === client)
      .filter(({ type }) => !scope.only_balance_related || type === 'ADD' || type === 'DEL')
    return { transaction: pageOf(found, pagination), pagination: { total: found.length } }
  },
  getTrafficChart: (_, world, call) => ({
    hit: line(world, call, (wave) => wave * 14),
    registration: line(world, call, (wave) => wave - 1),
  }),
  getMoneyChart: (_, world, call) => ({
    total: line(world, call, (wave) => Math.round(wave * 300) + Math.round(wave * wave * 40)),
    old_referral: line(world, call, (wave) => wave * 300),
    new_referral: line(world, call, (wave) => wave * wave * 40),
  }),
  getTrafficDetails: ({ from_link, from_site }, world) => ({
    source: partner(world).referrals.length
      ? [...(from_link === 'true' ? byLink : []), ...(from_site === 'true' ? bySite : [])]
      : [],
  }),
  getSiteList: (_, world) => ({ site: partner(world).sites }),
  addSite({ hostname }, world) {
    const { sites } = partner(world)
    if (!URL.canParse(hostname)) return { error: { code: 'WRONG_HOSTNAME_FORMAT' } }
    const { host } = new URL(hostname)
    if (host.endsWith('zorun.example')) return { error: { code: 'SITE_CANNOT_BE_ADDED' } }
    if (sites.some((site) => new URL(site.hostname!).host === host)) return { error: { code: 'SITE_ALREADY_EXISTS' } }
    const site = {
      id: nextId(),
      hostname,
      validated: false,
      added_at: new Date().toISOString(),
      hash: randomBytes(8).toString('hex'),
    }
    sites.push(site)
    return { site }
  },
  /** The control file is there at the second attempt. */
  checkSite({ site_id }, world, call) {
    const site = partner(world).sites.find(({ id }) => id === site_id) ?? call.fail(404)
    site.validated ||= site.wasChecked
    site.wasChecked = true
    return site.validated ? { success: {} } : { error: { code: 'UNAVAILABLE_FILE' } }
  },
  removeSite({ site_id }, world) {
    partner(world).sites = partner(world).sites.filter(({ id }) => id !== Number(site_id))
    return {}
  },
})

const settingsOf = (world: World) => ({
  bank: { min_amount: minAmount },
  yandex:
    customer(world).country === 'ru'
      ? { min_amount: minAmount, auth_url: walletPage, wallet: partner(world).wallet }
      : undefined,
})

const payoutService = implement(PayoutServiceHttpClient, {
  findPayoutOrders({ pagination }, world) {
    const { payouts } = partner(world)
    return { payout_order: pageOf(payouts, pagination), pagination: { total: payouts.length } }
  },
  createPayoutOrder({ amount, self, referral, yandex, bank }, world) {
    const own = partner(world)
    if (bank && own.contract !== 'SIGNED_WITH_BANK_DETAILS') return { error: { code: 'NOT_ALLOWED' } }
    if (yandex && !own.wallet?.identified) return { error: { code: 'NOT_IDENTIFIED' } }
    if (referral && !own.referrals.some(({ login }) => login === referral.identifier))
      return { error: { code: 'UNKNOWN_ACCOUNT' } }
    if (!(amount >= minAmount)) return { error: { code: 'MINIMUM_LIMIT' } }
    if (amount > own.balance) return { error: { code: 'NOT_ENOUGH_BALANCE' } }

    const order: PayoutOrder = {
      id: nextId(),
      amount,
      created_at: new Date().toISOString(),
      status: 'PROCESSING',
      type: 'BANK',
    }
    if (self) Object.assign(order, { type: 'SELF', data: { self: {} } })
    if (referral) Object.assign(order, { type: 'REFERRAL', data: { referral: { login: referral.identifier } } })
    if (yandex) Object.assign(order, { type: 'YANDEX', data: { yandex: { wallet_id: walletNumber } } })
    own.balance = Math.round((own.balance - amount) * 100) / 100
    own.payouts.unshift(order)
    startJob(world, 20_000, () => {
      order.status = 'DONE'
      if (self) money(world).balance += amount
    })
    return { order }
  },
  getAvailableReferralList: (_, world) => ({
    referral: partner(world).referrals.flatMap(({ login, blocked }) => (blocked ? [] : { login })),
  }),
  getPaymentSystemSettings: (_, world) => settingsOf(world),
  /** A wallet that has just been bound is identified from the second look on. */
  refreshPaymentSystem(_, world) {
    const { wallet } = partner(world)
    if (wallet)
      Object.assign(
        wallet,
        wallet.status === 'ANONYMOUS' ? { status: 'NAMED' } : { status: 'IDENTIFIED', identified: true },
      )
    return settingsOf(world)
  },
  removePaymentSystem(_, world) {
    partner(world).wallet = undefined
    return {}
  },
  getAutoPayoutStatus: (_, world) => ({ active: partner(world).isAutoPayout }),
  setAutoPayoutStatus({ active }, world) {
    partner(world).isAutoPayout = active
    return {}
  },
})

export default [
  ...partnerService,
  ...payoutService,
  ...implementPath('GET', walletPage, (fields, world, call) => {
    partner(world).wallet ??= { account: walletNumber, status: 'ANONYMOUS', type: 'PERSONAL' }
    return toolPage('Кошелек привязан')(fields, world, call)
  }),
  ...implementOpenPath('GET', '/files/partner-upd-bez-nds.xlsx', () => transferDocument({ hasVat: false })),
  ...implementOpenPath('GET', '/files/partner-upd-s-nds.xlsx', () => transferDocument({ hasVat: true })),
]
