/** `demo` and `company` are partners with clients, a contract and payouts; everybody else has not begun. */
import type {
  ContractStatus,
  PayoutOrder,
  Referral,
  ReferralSite,
  Transaction,
  YandexWallet,
} from '@/service-definitions/partner.v1'
import { day } from '../server/dates'
import { worldState } from '../server/world'

interface Partner {
  balance: number
  contract: ContractStatus
  referrals: Referral[]
  /** Newest first, as are the payouts. */
  transactions: Transaction[]
  payouts: PayoutOrder[]
  sites: (ReferralSite & { wasChecked?: boolean })[]
  wallet?: YandexWallet
  isAutoPayout: boolean
}

export const walletNumber = '410011234567890'

/**
 * The time of day is fixed, so rows differ by whole days only.
 */
const daysAgo = (days: number) => `${day(-days)}T12:30:00+03:00`
/**
 * Starts over at the end of the list, so any index from 0 up will do, but the list must not be
 * empty. `const` keeps the literal types, which the typed fields need.
 */
const inTurn = <const Item>(items: Item[], index: number) => items[index % items.length]!

/** Of the transactions 26 belong to the client "bakery", none to "atelier". */
function transaction(index: number): Transaction {
  // Runs from 300 up to at most 4,299: index 11 gives 4,070 % 4,000 = 70, hence 370.
  const amount = 300 + ((index * 370) % 4_000)
  // This list has eight items and the next one nine, so the same pair of places would come back
  // only after 72 rows, more than the 61 that are made.
  const type = inTurn(['ADD', 'ADD', 'ADD', 'DEL', 'ADD', 'HOLD', 'ADD', 'BUFFER'], index)
  const operation = inTurn(
    ['HOSTING', 'VPS', 'BONUS', 'DOMAIN', 'BY_HAND', 'OTHER', 'BLOCKED', 'VOIP', 'PARKING'],
    index,
  )
  const percent = operation === 'VPS' ? 20 : 40
  // Other rows keep their amount and percent but bring a profit of 0. A `DEL` row takes profit
  // back: index 3 is a `DOMAIN` row of 1,410 at 40 percent, so -564.
  const isCredited = (type === 'ADD' || type === 'DEL') && operation !== 'BLOCKED' && operation !== 'PARKING'
  return {
    id: 900 - index,
    transaction_id: `PAY-${70_400 - index * 7}`,
    referral_login: index < 52 && index % 2 === 0 ? 'bakery' : inTurn(['studio', 'florist', 'oldshop'], index),
    created_at: daysAgo(index * 2),
    percent,
    amount,
    profit: isCredited ? ((type === 'DEL' ? -amount : amount) * percent) / 100 : 0,
    operation,
    type,
  }
}

/**
 * The type decides the shape of `data`, which is picked from a table by that type. `SELF` falls on
 * indexes 0, 5, 10 and so on, so its `auto_payment` alternates.
 */
function payout(index: number): PayoutOrder {
  const type = inTurn(['SELF', 'BANK', 'YANDEX', 'REFERRAL', 'WEBMONEY'], index)
  const data = {
    SELF: { self: { auto_payment: index % 2 === 1 } },
    BANK: {},
    YANDEX: { yandex: { wallet_id: walletNumber } },
    REFERRAL: { referral: { login: 'studio' } },
    WEBMONEY: { webmoney: { wallet_id: 'R123456789012' } },
  }[type]
  // Just the second newest payout is still under way; after it every fourth one, from index 3, is
  // cancelled.
  const status = index === 1 ? 'PROCESSING' : inTurn(['DONE', 'DONE', 'DONE', 'CANCELLED'], index)
  return {
    id: 4_100 - index,
    amount: 250 + ((index * 130) % 900),
    created_at: daysAgo(3 + index * 11),
    status,
    type,
    data,
  }
}

export const partner = worldState(({ kind }): Partner => {
  if (kind !== 'demo' && kind !== 'company')
    return {
      balance: 0,
      contract: kind === 'agency' ? 'SIGNED_WITHOUT_BANK_DETAILS' : 'NOT_SIGNED',
      referrals: [],
      transactions: [],
      payouts: [],
      sites: [],
      isAutoPayout: false,
    }

  // Index 0 is today and each next row is two days older, which gives the newest-first order
  // without sorting.
  const transactions = Array.from({ length: 61 }, (_, index) => transaction(index))
  // Client totals are summed from the same rows that are listed, so the two agree; a login without
  // rows gets 0. The `DEL` rows lower the profit through their minus sign.
  const sumOf = (login: string, field: 'amount' | 'profit') =>
    transactions.reduce((sum, row) => sum + (row.referral_login === login ? row[field]! : 0), 0)
  // The balance is a fixed figure, not worked out from the transactions and payouts below.
  return {
    balance: 3_420.75,
    contract: 'SIGNED_WITH_BANK_DETAILS',
    referrals: ['studio', 'bakery', 'florist', 'oldshop', 'atelier'].map((login, index) => ({
      id: 200_001 + index,
      login,
      blocked: login === 'oldshop',
      payments: sumOf(login, 'amount'),
      profit: sumOf(login, 'profit'),
      registered_at: daysAgo(400 - index * 60),
    })),
    transactions,
    payouts: Array.from({ length: 31 }, (_, index) => payout(index)),
    sites: [
      { id: 1, hostname: 'https://blog.example', validated: true, added_at: daysAgo(200), hash: '5d41402abc4b2a76' },
      {
        id: 2,
        hostname: 'http://xn--e1afmkfd.xn--p1ai',
        validated: false,
        added_at: daysAgo(2),
        hash: '7d793037a0760186',
      },
    ],
    wallet:
      kind === 'demo' ? { account: walletNumber, status: 'IDENTIFIED', type: 'PERSONAL', identified: true } : undefined,
    isAutoPayout: false,
  }
})
