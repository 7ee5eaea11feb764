import { until } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, reactive, ref } from 'vue'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { DoubtError, outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAbortError, isAppError, type AppError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { readPatience } from '@/core/transport/http'
import { useCustomerStore } from '@/session/customer'
import { leaveNote, takeNote } from '@/session/pageNotes'
import { onCustomerLeft } from '@/session/topicStore'
import { dropPaymentNote } from '@/shell/layouts/paymentNotes'
import { isPageLoading } from '@/shell/routing/loading'
import { usePresence } from '@/uikit/actions/usePresence'
import { useRunning } from '@/uikit/actions/useRunning'
import { showNotification } from '@/uikit/feedback/notifications'
import type { Cost, Price } from '@/uikit/text/prices'
import { sleep } from '@/uikit/utilities'
import type { FastPayService } from './fastPay/behavior'
import { usePayment } from './usePayment'

export interface Order<Request, Result> {
  /** Runs under the lock before anything is sent, such as a question; false ends the order. */
  before?: () => boolean | Promise<boolean>
  /** What is ordered, with all that goes along. Read once a press: after a payment the very same goes out. */
  request?: () => Request | Promise<Request>
  /** What the screen says that it costs. Nothing goes out while any of it is unknown. */
  price: () => Price | Cost
  /**
   * Asks the customer to give up what he can't get back; false ends the order. Nothing, where he has no such thing. It
   * comes after all that could stop the order here.
   */
  giveUp?: () => Promise<boolean> | undefined
  /**
   * Reads a price of over two minutes anew and shows it: `() => store.prices.ensureFresh()`; with `load`, where something is
   * free for this account until another device uses it. It asks for nothing else, since the order waits for it. "fixed" is a
   * price that stands in the panel itself, or that nobody tells before the order.
   */
  reloadPrice: (() => Promise<unknown>) | 'fixed'
  /**
   * The one call that spends the money: through `createOnce` where it adds a record, through `attempt` where it changes one. It
   * throws its refusals, each with its code. Nothing else is awaited before that call.
   */
  send: (request: Request, hasStayed: () => boolean) => Promise<Result>
  /**
   * The toast after an accepted order, also when the customer has gone on to another page. Nothing, where the page shows it.
   */
  success?: (result: Result) => string | undefined
  /** All that follows on this page: a reload, the next page. What fails here does not fail the order. */
  accepted?: (result: Result) => unknown

  /**
   * What the payment dialog asks for, where that isn't the price: of a `Cost` that is `now` and the first day or month
   * together.
   */
  toPay?: (refusal: AppError) => FastPayService | undefined
  /** The code that says "money is short", where it is neither "INSUFFICIENT_FUNDS" nor "MONEY_NOT_ENOUGH". */
  shortCode?: string | number
  /** After a payment nothing is sent until the customer presses again. */
  pressAgain?: boolean
  /** The payment has arrived; the order is yet to go out again. */
  paid?: () => void
  /** The customer has closed the payment dialog without paying. */
  unpaid?: () => void
}

/** In s. A phone may sleep on an order over a weekend. */
const longestDoubt = 3 * 86_400
/** In ms. A laptop that was closed on the payment dialog may wake days after its owner has ordered elsewhere. */
const longestPayment = 3_600_000

const shortCodes: unknown[] = ['INSUFFICIENT_FUNDS', 'MONEY_NOT_ENOUGH']

/** Lists and records of a form are live: a copy keeps what the customer has seen. */
function snapshot<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(snapshot) as Value
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, snapshot(field)])) as Value
}

/**
 * For prices that a question before the order names: whether they could be read. What is refused is thrown on. A slow line
 * gets as long as for any other read: given up earlier, the price would come too late for each press, and nobody could order.
 */
export function isReadInTime(read: () => Promise<unknown>) {
  const reading = read().then(
    () => true,
    (error: unknown) => {
      if (outcomeOf(error) === 'unknown' && !isAppError(error)) return false // an empty reply has words of its own
      throw error
    },
  )
  return Promise.race([reading, sleep(readPatience).then(() => false)])
}

const sumsOf = (price: Price | Cost) => (typeof price === 'object' ? Object.values(price) : [price])

/** What is taken at once has to be there, and the first day or month. */
export function neededFor(price: Price | Cost): FastPayService {
  if (typeof price !== 'object') return { neededBalance: price }
  return { neededBalance: (price.now ?? 0) + (price.day ?? price.month ?? price.year ?? 0) }
}

const warn = (message: string) => showNotification({ type: 'warning', message, isAboutMoney: true })

/**
 * Everything that spends the customer's money goes through here.
 *
 *     const order = useOrder({
 *       request: () => ({ name: name.value, plan_id: plan.value.id }),
 *       price: () => plan.value.price_day,
 *       reloadPrice: () => store.plans.ensureFresh(),
 *       send: (request) => store.create(request),
 *       accepted: (server) => router.push(`/cloud/servers/${server.slug}`),
 *     })
 *     <v-btn :loading="order.isLocked" @click="order.place">
 *
 * The price is checked on each press. If it has changed, the new one stands on the screen and the customer presses again; if
 * it can't be read, or he has left the page meanwhile, he is told so and nothing goes out. After an accepted order the balance
 * is read anew.
 *
 * When money is short the payment dialog opens by itself, above the page or dialog that orders, which stays as it is.
 * After the payment the request goes out once more; if the price has changed or an hour has passed, the customer is asked to
 * press again.
 * `place` lasts through all this and tells whether the order was accepted; other refusals it throws on, so it fits
 * `useForm(order.place)` and a confirmation's action. An accepted order stays locked: where the same component orders again, `reset` it.
 * Once the component is gone or the account is another, nothing more is sent and `accepted` is not called.
 *
 * An order whose page went while it was under way may have been accepted unheard: the next press on that page says so first.
 */
export function useOrder<Request = void, Result = unknown>(order: Order<Request, Result>) {
  const payment = usePayment()
  const presence = usePresence()
  const { isRunning, run } = useRunning({ freezes: 'all' })
  const isAccepted = ref(false)
  // The page outlasts a switch of accounts by a moment, and what it sent then would be the other account's order.
  let isOthers = false
  onScopeDispose(
    onCustomerLeft(() => {
      isOthers = true
      presence.interrupt()
    }),
  )

  /** A page that was left sends nothing more, and its customer has to know. */
  function isLeft(hasStayed: () => boolean) {
    const isLeft = !hasStayed()
    if (isLeft && !isOthers) warn(t('Заказ не отправлен: вы ушли со страницы'))
    return isLeft
  }

  const isShort = (error: unknown): error is AppError =>
    isAppError(error) && (order.shortCode ? error.code === order.shortCode : shortCodes.includes(error.code))

  async function sendAndFollow(request: Request, hasStayed: () => boolean) {
    const forget = leaveNote(`order ${location.pathname}`, true, hasStayed, longestDoubt)
    let result: Result
    try {
      result = await order.send(request, hasStayed)
      // A bare reply that nobody has looked into must not pass for an accepted order.
      const refusal = (result as { error?: { code?: string } } | undefined)?.error
      if (refusal) throw new RefusalError(refusal)
    } catch (error) {
      // "Check your balance": the one on the screen has to be true by then.
      if (outcomeOf(error) === 'unknown') await ifSoon(useCustomerStore().loadBalance({ force: true }), slowLine)
      // A doubt is told here and now.
      if (error instanceof DoubtError || (outcomeOf(error) !== 'unknown' && !isAbortError(error))) forget()
      throw error
    }
    forget()
    dropPaymentNote()
    isAccepted.value = true
    void useCustomerStore().reloadCustomer(true)
    await until(isPageLoading).toBe(false) // a customer on his way to another page isn't called back by his order
    const message = order.success?.(result)
    if (message) showNotification({ type: 'success', message })
    // A customer who comes back to an empty form would order the same once more.
    else if (order.accepted && !hasStayed())
      showNotification({ type: 'success', message: t('Запрос с прошлой страницы принят') })
    try {
      if (hasStayed()) await order.accepted?.(result)
    } catch (error) {
      if (isAbortError(error)) return true // what was being loaded is no longer wanted
      warn(t('Заказ принят, но обновить данные не удалось. Перезагрузите страницу'))
      if (GlobalErrorHandler.isThrowable(error)) throw error
      console.error(String(error))
    }
    return true
  }

  /** Reads the price anew and says what is wrong with it: the customer agreed to the one that he has `seen`. */
  async function findPriceFault(seen: string) {
    const { reloadPrice } = order
    const isRead = reloadPrice === 'fixed' || (await isReadInTime(reloadPrice))
    await nextTick() // it may stand in a property
    const sums = sumsOf(order.price())
    if (!isRead || sums.includes(undefined)) return 'unknown'
    return String(sums) === seen ? undefined : 'changed'
  }

  async function resend(request: Request, seen: string, hasStayed: () => boolean) {
    try {
      const fault = await findPriceFault(seen)
      if (isLeft(hasStayed)) return false
      if (!fault) return await sendAndFollow(request, hasStayed)
      warn(
        fault === 'changed'
          ? t('Платеж выполнен, но цена изменилась. Проверьте её и повторите заказ')
          : t('Платеж выполнен, но узнать цену не удалось, и заказ не отправлен. Повторите его позже'),
      )
    } catch (error) {
      if (isAbortError(error) && !hasStayed()) throw error
      if (!isShort(error)) {
        showNotification({ type: 'info', message: t('Платеж выполнен, средства зачислены на баланс') })
        throw error
      }
      warn(t('Платеж выполнен, но средств для заказа пока не хватает. Проверьте баланс'))
    }
    return false
  }

  async function isPriceSeen(seen: string, hasStayed: () => boolean) {
    const fault = await findPriceFault(seen)
    if (isLeft(hasStayed)) return false
    if (fault)
      warn(
        fault === 'changed'
          ? t('Цена изменилась. Проверьте её и повторите заказ')
          : t('Не удалось узнать цену, и заказ не отправлен. Попробуйте ещё раз'),
      )
    return !fault
  }

  async function placeOnce(hasStayed: () => boolean) {
    const seen = String(sumsOf(order.price()))
    if (await takeNote(`order ${location.pathname}`)) {
      warn(
        t(
          'Прошлый заказ с этой страницы остался без ответа и мог быть принят. Проверьте это, прежде чем заказывать ещё раз',
        ),
      )
      return false
    }
    if ((order.before && !(await order.before())) || isLeft(hasStayed)) return false
    if (!(await isPriceSeen(seen, hasStayed))) return false
    const givingUp = order.giveUp?.()
    // The price may change while the customer makes up his mind.
    if (givingUp && !((await givingUp) && (await isPriceSeen(seen, hasStayed)))) return false
    const request = snapshot((await order.request?.()) as Request)
    if (isLeft(hasStayed)) return false
    try {
      return await sendAndFollow(request, hasStayed)
    } catch (error) {
      if (!isShort(error) || !hasStayed()) throw error
      const service = order.toPay?.(error) ?? neededFor(order.price())
      const openedAt = Date.now()
      const isPaid = await payment.open({ service }, order.pressAgain)
      const isLate = Date.now() - openedAt > longestPayment
      const pressAgain = order.pressAgain || isLate
      if (isPaid) order.paid?.()
      if (!isPaid && hasStayed()) order.unpaid?.()
      if (isPaid && pressAgain && hasStayed())
        showNotification({
          type: 'info',
          message: t('Средства зачислены. Чтобы заказать, нажмите кнопку ещё раз'),
          isAboutMoney: true,
        })
      return isPaid && !pressAgain && resend(request, seen, hasStayed)
    }
  }

  const isLocked = computed(() => isRunning.value || isAccepted.value)
  const place = async () => !isLocked.value && Boolean(await run(() => placeOnce(presence.begin())))

  return reactive({ isLocked, place, reset: () => void (isAccepted.value = false) })
}
