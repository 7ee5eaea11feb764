/*
 * Serves the ways to pay, the price of a period, the payments themselves, the linked card and the
 * exchange rates. In create, a request passes from the recipient to a method open to that
 * recipient, then to the checks of the amount, and only then does a payment begin. A linked card
 * is charged on the spot, while other methods return a location where the payer goes on. getStatus
 * later finds the payment by its id or key. The card's number is shared state: it decides both the
 * methods offered and the recurring answers.
 */
import { renderSVG } from 'uqr'
import {
  CurrencyServiceHttpClient,
  PaymentServiceHttpClient,
  RecurringServiceHttpClient,
  type CalculatedPeriod,
  type CreatePaymentErrorCode,
  type CreatePaymentRequest,
  type PaymentLocation,
  type PaymentMethod,
  type PaymentType,
} from '@/service-definitions/payment.v1'
import { customer, customerRecord, money } from '../account/customer'
import { dedicatedIpPrice } from '../account/hosting'
import { implement, type Call } from '../server/implement'
import { groupOf } from '../account/linked'
import { beginPayment, confirmPayment, exchangeRates, paymentsOf, toRoubles, type Payment } from '../account/payments'
import { yearDiscount } from '../account/plans'
import { sessionOf } from '../server/sessions'
import { worldOf, worldState, type World } from '../server/world'

/** The card from which the provider may charge; new customers have none. */
const linkedCard = worldState(({ kind }) => ({ number: ['free', 'newbie', 'noemail'].includes(kind) ? '' : '4417' }))
/**
 * The limit itself still passes: 15000 is charged, anything above it is refused.
 */
const linkedCardLimit = 15_000

function methodsOf(world: World): PaymentMethod[] {
  const { isOrganization } = customer(world)
  const anybody: Partial<PaymentMethod> = {
    account_type: ['PERSON', 'ORG'],
    default_account_type: isOrganization ? 'ORG' : 'PERSON',
  }
  const person: Partial<PaymentMethod> = { account_type: ['PERSON'], default_account_type: 'PERSON' }
  const organization: Partial<PaymentMethod> = { account_type: ['ORG'], default_account_type: 'ORG' }
  const { number } = linkedCard(world)
  // A type may stand here several times with different countries and currencies. create takes the
  // first row that fits both type and currency, so ROBOKASSA in RUB finds the RU row. The linked
  // card appears only while it has a number.
  return [
    ...(number ? [{ type: 'LINKED_CARD', country: 'RU', currency: 'RUB', card: { number }, ...anybody } as const] : []),
    { type: 'PAYSELECTION', country: 'RU', currency: 'RUB', default: true, ...anybody },
    { type: 'PAYKEEPER_ALFA', country: 'RU', currency: 'RUB', ...anybody },
    { type: 'YANDEX_WALLET', country: 'RU', currency: 'RUB', ...person },
    { type: 'ROBOKASSA', country: 'RU', currency: 'RUB', ...person },
    { type: 'RECEIPT', country: 'RU', currency: 'RUB', ...person },
    { type: 'BILL', country: 'RU', currency: 'RUB', ...organization },
    { type: 'ROBOKASSA', country: 'OTHER', currency: 'RUB', default: true, ...person },
    { type: 'PAYSELECTION', country: 'OTHER', currency: 'KZT', ...person },
    { type: 'BILL', country: 'OTHER', currency: 'USD', ...organization },
    { type: 'BILL', country: 'OTHER', currency: 'UAH', ...organization },
    { type: 'YANDEX_CARD', country: 'UA', currency: 'UAH', default: true, ...person },
    { type: 'BILL', country: 'UA', currency: 'UAH', ...organization },
  ]
}

/** Customers pay for their own accounts and for those linked to them. */
function recipientOf(login: string | null | undefined, world: World, call: Call) {
  if (!login || login === world.login) return world
  // The group is looked up by the session's signedInAs, and by the current world only without it.
  // A login outside that group gives undefined, which callers have to treat as no recipient.
  const isLinked = groupOf(sessionOf(call.token)?.signedInAs ?? world.login).some((account) => account.login === login)
  return isLinked ? worldOf(login) : undefined
}

/**
 * The one template that calculate accepts; any other is refused.
 */
const cloudTemplate = 'optimal_v4'
const rounded = (sum: number) => Math.round(sum * 100) / 100

/** What the account costs for so many months: plan and addresses, the plan's discount for whole years, and the debt. */
function periodOf(months: number, world: World, template?: string): CalculatedPeriod {
  const { plan, usage } = customerRecord(world)
  const { dailyRate } = customer(world)
  // Only a negative balance is a debt: -120 gives 120, while 50 gives 0.
  const debt = Math.max(0, -money(world).balance)
  const ofMonths = (monthly: number) => rounded(monthly * months)
  // A cloud plan costs something here only when a template is asked for. Otherwise, as on a free
  // plan, the sum is just the debt rounded up.
  const isFree = plan.group === 'free' || (plan.group === 'cloud' && !template)
  if (isFree) return { months, currency: 'RUB', amount: Math.ceil(debt), debt, plan_cost: 0 }

  // The price of an address is for a year, so a twelfth of it is the monthly share. A template is
  // priced without addresses.
  const addresses = template ? 0 : (usage.dedicatedIps * dedicatedIpPrice) / 12
  // With a template the monthly price is 640, so 12 months make a plan cost of 7680. Without one a
  // month counts as 30 days of the daily rate.
  const planCost = ofMonths(template ? 640 : dailyRate * 30)
  // 12, 24 and 36 months earn the discount, 13 doesn't. It is taken from the plan cost alone and
  // kept negative, so that it can simply be added to the sum.
  const discount = months % 12 === 0 ? -rounded(planCost * yearDiscount) : 0
  // Rows that come to zero are left out, so an account without addresses or discount gets an empty
  // list.
  const daily_option_cost = [
    { name: 'Выделенный IP', type: 'dedicated_ip', amount: ofMonths(addresses) },
    { name: 'Скидка при оплате за год', type: 'promo_discount', amount: discount },
  ].filter(({ amount }) => amount)
  // The sum is rounded to hundredths before it is raised to whole roubles. Otherwise a stray
  // binary fraction above 7680 would make it 7681.
  const amount = Math.ceil(rounded(planCost + ofMonths(addresses) + discount + debt)) // cards take whole roubles
  return { months, currency: 'RUB', amount, debt, plan_cost: planCost, daily_option_cost, option_to_renew: [] }
}

/** The block of a request that names its kind, and the methods that it may stand for. */
const kinds: [keyof CreatePaymentRequest, PaymentType[]][] = [
  ['bill', ['BILL']],
  ['receipt', ['RECEIPT']],
  ['paykeeper', ['PAYKEEPER']],
  ['paykeeper_alfa', ['PAYKEEPER_ALFA']],
  ['robokassa', ['ROBOKASSA']],
  ['payselection', ['PAYSELECTION']],
  ['linked_card', ['LINKED_CARD']],
  ['yandex', ['YANDEX_CARD', 'YANDEX_WALLET']],
]

/** The bank's side of the first QR payment wakes up at the third knock. */
const bankRefusals = worldState(() => ({ left: 2 }))

/**
 * No result means success; a code means refusal. The payment has already begun by this point, so a
 * refused one is merely left unconfirmed.
 */
function chargeLinkedCard(payment: Payment): CreatePaymentErrorCode | undefined {
  const { recipient, amount } = payment
  if (amount > linkedCardLimit) return 'LINKED_CARD_OUT_OF_LIMIT'
  if (recipient.kind === 'blocked') return 'LINKED_CARD_CHARGING_FAILED' // or the account would not be blocked
  confirmPayment(payment)
  return undefined
}

/**
 * Three outcomes: a linked card needs no further step, PayKeeper gets a link that also works as a
 * QR code, and the rest send the key in a POST. The address carries the key and not the id.
 */
function locationOf({ id, key, type }: Payment, call: Call): PaymentLocation {
  const address = `http://${call.headers.host?.toString()}/gateway/pay`
  if (type === 'LINKED_CARD') return { payment_id: id, method: 'NONE' }
  if (type === 'PAYKEEPER' || type === 'PAYKEEPER_ALFA') {
    const url = `${address}?payment=${key}`
    // The SVG has to be percent-encoded, because a raw # would end the data URL early.
    const qr_image = `data:image/svg+xml,${encodeURIComponent(renderSVG(url))}`
    return { payment_id: id, external_payment_id: key, method: 'GET', url, qr_image }
  }
  return { payment_id: id, method: 'POST', url: address, data: { payment: key } }
}

export default [
  ...implement(PaymentServiceHttpClient, {
    getMethods({ customer_identifier }, world, call) {
      const recipient = recipientOf(customer_identifier, world, call)
      return { method: recipient ? methodsOf(recipient) : [] }
    },

    calculate({ months, option_template: [template] = [] }, world) {
      const refuse = (code: 'INVALID_PERIOD' | 'INVALID_OPTION_TEMPLATE') => ({ error: { code } })
      // Whole numbers from 1 to 36 pass, so 0, 1.5 and 37 don't. One bad number refuses the whole
      // request, as does an empty list.
      if (!months?.length || !months.every((count) => Number.isInteger(count) && count > 0 && count <= 36))
        return refuse('INVALID_PERIOD')
      if (template && template !== cloudTemplate) return refuse('INVALID_OPTION_TEMPLATE')
      return { success: { period: months.map((count) => periodOf(count, world, template)) } }
    },

    getPayers(_, world) {
      const { fullName, postalAddress, phone, isOrganization } = customer(world)
      return {
        person_payer: [
          { name: fullName, address: postalAddress, phone, default: !isOrganization },
          { name: 'Орлова Мария Сергеевна', address: '620014, Екатеринбург, ул. Малышева, д. 5, кв. 31' },
        ],
        org_payer: [
          {
            name: 'ООО «Северный ветер»',
            address: '191025, Санкт-Петербург, Невский пр., д. 88, оф. 12',
            taxpayer_number: '7801234567',
            kpp: '780101001',
            default: true,
          },
        ],
      }
    },

    create(request, world, call) {
      const refuse = (code: CreatePaymentErrorCode) => ({ error: { code } })
      const recipient = recipientOf(request.customer_identifier, world, call)
      // When a request has several blocks, the order of kinds decides. With none, the type is
      // undefined and the request ends as UNAVAILABLE_METHOD.
      const types = kinds.find(([block]) => request[block])?.[1] ?? []
      // The yandex block covers two types. The first, YANDEX_CARD, applies unless the wallet is
      // named.
      const type = request.yandex?.way === 'YANDEX_WALLET' ? 'YANDEX_WALLET' : types[0]
      const currency = request.currency ?? 'RUB'
      // The methods are those of the recipient and not of the payer, so paying for a linked
      // account draws on that account's card.
      const method =
        recipient && methodsOf(recipient).find((known) => known.type === type && known.currency === currency)
      if (!method || !recipient || !type) return refuse('UNAVAILABLE_METHOD')
      if (request.account_type && !method.account_type?.includes(request.account_type))
        return refuse('UNAVAILABLE_ACCOUNT_TYPE')

      const amount = Number(request.amount)
      const roubles = toRoubles(amount, currency)
      const unit = toRoubles(1, currency) // ten roubles may be less than ten once they are whole units of a currency
      // One unit of the currency is allowed as slack at the lower end. At 5 roubles a unit, 1 unit
      // passes as 5 + 5, while half a unit gives 7.5 and fails. NaN fails the first comparison,
      // and more than two decimals fail the last.
      if (!(amount > 0 && roubles + unit >= 10 && roubles <= 1_000_000) || rounded(amount) !== amount)
        return refuse('INVALID_AMOUNT')
      // The counter comes last in the condition, so only PayKeeper requests with a valid amount
      // lower it. It goes 2, 1, 0: two refusals, then every later request passes.
      if (type.startsWith('PAYKEEPER') && bankRefusals(world).left-- > 0) return refuse('EXTERNAL_ERROR')

      const { source } = request
      const returnUrl = (request.robokassa ?? request.payselection ?? request.yandex)?.return_url ?? undefined
      const payment = beginPayment(world, { type, amount, currency, recipient, source, returnUrl })
      // Other types give false and a successful charge gives undefined, so only a real code
      // becomes a refusal.
      const refusal = type === 'LINKED_CARD' && chargeLinkedCard(payment)
      return refusal ? refuse(refusal) : { location: locationOf(payment, call) }
    },

    getStatus({ by_payment_id, by_external_id }, world) {
      const { payment_id } = by_payment_id ?? {}
      const { external_id } = by_external_id ?? {}
      // Either identifier is enough. A payment that isn't found is reported as NOT_COFIRMED and
      // doesn't fail the call.
      const found = paymentsOf(world).find(({ id, key }) => id === payment_id || key === external_id)
      return { status: found?.status ?? 'NOT_COFIRMED' }
    },
  }),

  ...implement(RecurringServiceHttpClient, {
    getInfo(_, world) {
      const { number } = linkedCard(world)
      if (!number) return { was_used: false, limit_reached: false, not_binded: true }
      return { was_used: true, binded: { period: 'NONE', provider: 'PAYSELECTION', fail_charges: 0, card: number } }
    },
    unbind(_, world) {
      // methodsOf reads the same field, so unbinding also takes LINKED_CARD off the list of
      // methods.
      linkedCard(world).number = ''
      return {}
    },
    changePeriod: ({ period }) => (period ? {} : { error: { code: 'INVALID_PERIOD' } }),
    getHistory: () => ({ charge: [] }),
  }),

  ...implement(CurrencyServiceHttpClient, {
    // Object.entries widens the keys to string, so the cast brings back the currency type that the
    // service expects.
    getExchangeRates: () => ({
      rate: Object.entries(exchangeRates).map(([currency, value]) => ({
        currency: currency as keyof typeof exchangeRates,
        value,
      })),
    }),
  }),
]
