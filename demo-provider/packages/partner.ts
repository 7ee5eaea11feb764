/*
 * Plays the partner programme: statistics on referrals, transactions, sites, payouts and the
 * wallet that receives them. The changing state is in partner(world), while the statistics are
 * worked out on request by figures from the fixed pages, the referrals and the transactions. A
 * payout leaves the partner balance at once and is finished later by a job. A payout to a wallet
 * needs earlier steps: the wallet page binds it, and refreshPaymentSystem has to identify it.
 */
import { randomBytes } from 'node:crypto'
import {
  PartnerServiceHttpClient,
  PayoutServiceHttpClient,
  type PayoutOrder,
  type Search,
} from '@/service-definitions/partner.v1'
import { customer, money } from '../account/customer'
import { partner, walletNumber } from '../account/partner'
import { transferDocument } from '../account/transferDocument'
import { dayMs } from '../server/dates'
import { implement, implementOpenPath, implementPath, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import { toolPage } from '../server/toolPage'
import { nextId, type World } from '../server/world'

/**
 * settingsOf announces this limit and createPayoutOrder enforces it, so both have to read the same
 * constant.
 */
const minAmount = 100
/**
 * Serves both as the auth_url given to the panel and as the route registered at the end, which
 * have to agree.
 */
const walletPage = '/files/wallet/authorize'

/**
 * Pages count from zero: page 1 of size 20 gives rows 20 to 39. Past the end the result is empty.
 */
const pageOf = <Row>(rows: Row[], { page, page_size }: Search['pagination']) =>
  rows.slice(page * page_size, (page + 1) * page_size)

/** Where visitors come from, how many a day, and which clients have come with them. */
const pages = [
  { hostname: 'https://forum.example', page: 'https://forum.example/hosting/412', visits: 5, clients: ['studio'] },
  { hostname: 'https://forum.example', page: 'javascript:alert(1)', visits: 1, clients: [] },
  { hostname: 'Прямые переходы', page: '/vip', visits: 2, clients: ['oldshop'] },
  { hostname: 'https://blog.example', page: 'https://blog.example/', visits: 8, clients: ['bakery'], isSite: true },
  {
    hostname: 'https://blog.example',
    page: 'https://blog.example/my-hosting',
    visits: 3,
    clients: ['florist'],
    isSite: true,
  },
  {
    hostname: 'http://xn--e1afmkfd.xn--p1ai',
    page: 'http://xn--e1afmkfd.xn--p1ai/',
    visits: 1,
    clients: ['atelier'],
    isSite: true,
  },
]
/**
 * Rows without isSite read as undefined there, and getTrafficDetails takes them for links.
 */
type Page = (typeof pages)[number]

/**
 * Rounding to two decimals removes the tail of binary fractions: 0.1 and 0.2 give 0.3. An empty
 * list gives 0.
 */
const sum = <Item>(items: Item[], valueOf: (item: Item) => number) =>
  Math.round(items.reduce((total, item) => total + valueOf(item), 0) * 100) / 100

/** All statistics follow from these figures and so add up. The same day always has the same ones. */
function figures(world: World, dates: string[], pages: Page[]) {
  const { referrals, transactions } = partner(world)
  // A record counts when the first ten characters of its moment, the date, are in the period and
  // its login is a client of one of the given pages. Narrowing the pages therefore narrows
  // registrations and profit too.
  const isCounted = (login: string | undefined, moment = '') =>
    dates.includes(moment.slice(0, 10)) && pages.some(({ clients }) => clients.some((client) => client === login))
  // Swings between 0.5 and 1.5 over about 31 days, so 8 visits become 4 to 12. It depends on the
  // date alone, which is why a repeated request gets the same hits.
  const wave = (date: string) => 1 + Math.sin(Date.parse(date) / dayMs / 5) / 2
  // Hits are rounded for each page and day before they are summed, so the figure of a host equals
  // the sum of its pages. Without referrals the count stays 0.
  return {
    hits: referrals.length && sum(dates, (date) => sum(pages, ({ visits }) => Math.round(visits * wave(date)))),
    registrations: referrals.filter(({ login, registered_at }) => isCounted(login, registered_at)).length,
    profit: sum(transactions, (row) => (isCounted(row.referral_login, row.created_at) ? row.profit! : 0)),
  }
}

/**
 * Both ends belong to the period: from the 1st to the 3rd the length is 2 + 1, three dates.
 * Counting in whole days since 1970 and formatting in UTC keeps local time out of it. An end that
 * can't be parsed makes the length NaN, and the list is empty.
 */
function datesOf({ query }: Call) {
  const [from, to] = ['date_from', 'date_to'].map((end) => Date.parse(query.get(`date_interval.${end}`) ?? '') / dayMs)
  return Array.from({ length: to - from + 1 }, (_, index) =>
    new Date((from + index) * dayMs).toISOString().slice(0, 10),
  )
}

/** A point for each day of the period. */
const line = (world: World, call: Call, name: keyof ReturnType<typeof figures>, counted = pages) =>
  partner(world).referrals.length
    ? datesOf(call).map((date) => ({ date, value: figures(world, [date], counted)[name] }))
    : []

/**
 * Splits the money chart in two. A page goes to exactly one side, and no client is on two pages,
 * so old_referral and new_referral add up to total.
 */
const newestClients = ['oldshop', 'atelier']
const isOfNewest = ({ clients }: Page) => clients.some((client) => newestClients.includes(client))

const partnerService = implement(PartnerServiceHttpClient, {
  // Only finished payouts enter sum_payouts. One still in progress has already left the balance,
  // so for that time it is in neither figure.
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
    // Filtering comes before paging, so total counts all matches and not just the rows of this
    // page.
    const found = transactions
      .filter(({ referral_login }) => !client || referral_login === client)
      .filter(({ type }) => !scope.only_balance_related || type === 'ADD' || type === 'DEL')
    return { transaction: pageOf(found, pagination), pagination: { total: found.length } }
  },
  getTrafficChart: (_, world, call) => ({
    hit: line(world, call, 'hits'),
    registration: line(world, call, 'registrations'),
  }),
  getMoneyChart: (_, world, call) => ({
    total: line(world, call, 'profit'),
    old_referral: line(
      world,
      call,
      'profit',
      pages.filter((page) => !isOfNewest(page)),
    ),
    new_referral: line(world, call, 'profit', pages.filter(isOfNewest)),
  }),
  getTrafficDetails({ from_link, from_site }, world, call) {
    if (!partner(world).referrals.length) return { source: [] }
    const dates = datesOf(call)
    // The two switches arrive as text, hence the comparison with 'true'. Each page obeys one of
    // them: from_site if it is marked isSite, otherwise from_link.
    const counted = pages.filter(({ isSite }) => (isSite ? from_site : from_link) === 'true')
    // A Set keeps the order of first appearance, so hosts follow the table and a host with two
    // pages is listed once.
    const hosts = [...new Set(counted.map(({ hostname }) => hostname))]
    return {
      source: hosts.map((hostname) => {
        const own = counted.filter((page) => page.hostname === hostname)
        return {
          hostname,
          ...figures(world, dates, own),
          page: own.map((page) => ({ page: page.page, ...figures(world, dates, [page]) })),
        }
      }),
    }
  },
  getSiteList: (_, world) => ({ site: partner(world).sites }),
  addSite({ hostname }, world) {
    const { sites } = partner(world)
    // An address without a scheme can't be parsed and is refused here, before new URL would throw
    // on it.
    if (!URL.canParse(hostname)) return { error: { code: 'WRONG_HOSTNAME_FORMAT' } }
    const { host } = new URL(hostname)
    if (host.endsWith('zorun.example')) return { error: { code: 'SITE_CANNOT_BE_ADDED' } }
    // Only hosts are compared, so addresses that differ in scheme or path count as one site. Every
    // stored hostname has to be parseable for this.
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
    // The flag is read before it is set. In the opposite order the first attempt would already
    // succeed. Once true, validated stays true.
    site.validated ||= site.wasChecked
    site.wasChecked = true
    return site.validated ? { success: {} } : { error: { code: 'UNAVAILABLE_FILE' } }
  },
  removeSite({ site_id }, world) {
    // The comparison is strict, so the id from the request is made a number first. An unknown id
    // removes nothing.
    partner(world).sites = partner(world).sites.filter(({ id }) => id !== Number(site_id))
    return {}
  },
})

/**
 * Outside ru there is no yandex block. Inside it, wallet stays undefined until the wallet page has
 * been opened.
 */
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
    // All refusals come before the first change, so a refused order leaves the balance and the
    // list as they were.
    if (bank && own.contract !== 'SIGNED_WITH_BANK_DETAILS') return { error: { code: 'NOT_ALLOWED' } }
    if (yandex && !own.wallet?.identified) return { error: { code: 'NOT_IDENTIFIED' } }
    if (referral && !own.referrals.some(({ login }) => login === referral.identifier))
      return { error: { code: 'UNKNOWN_ACCOUNT' } }
    // Written as a negation so that a missing amount or NaN is refused too; amount < minAmount
    // would be false for them.
    if (!(amount >= minAmount)) return { error: { code: 'MINIMUM_LIMIT' } }
    if (amount > own.balance) return { error: { code: 'NOT_ENOUGH_BALANCE' } }

    // BANK is the starting type, and the blocks below replace it. If a request has several, the
    // last one applied wins.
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
    // Without rounding, 100.3 less 100 would leave 0.29999999999999716 instead of 0.3.
    own.balance = Math.round((own.balance - amount) * 100) / 100
    own.payouts.unshift(order)
    // The job changes the same object that stands in payouts, so the list shows DONE without
    // another update. A payout to oneself reaches the account's own balance only now, though it
    // left the partner balance above.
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
    // The first call after binding turns ANONYMOUS into NAMED, the second gives IDENTIFIED and
    // sets the flag that createPayoutOrder asks for. Without a wallet only the settings are
    // returned.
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
    // Opening the page again keeps the wallet already bound, so its status doesn't fall back to
    // ANONYMOUS.
    partner(world).wallet ??= { account: walletNumber, status: 'ANONYMOUS', type: 'PERSONAL' }
    return toolPage('Кошелек привязан')(fields, world, call)
  }),
  ...implementOpenPath('GET', '/files/partner-upd-bez-nds.xlsx', () => transferDocument({ hasVat: false })),
  ...implementOpenPath('GET', '/files/partner-upd-s-nds.xlsx', () => transferDocument({ hasVat: true })),
]
