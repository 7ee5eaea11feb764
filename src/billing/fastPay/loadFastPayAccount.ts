import { ifSoon } from '@/core/async/ifSoon'
import { createNamedError } from '@/core/errors/errors'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { Currency } from '@/service-definitions/payment.v1'
import { payloadOf } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import { sleep } from '@/uikit/utilities'
import { getPayablePeriods, loadPaymentPeriods } from '../paymentPeriods'
import { usePaymentStore } from '../paymentStore'
import type { FastPayAccount, FastPayBehavior } from './behavior'

/** In ms. Who is short of money can pay without a balance. */
const patience = 3_000

async function loadOwnAccount(): Promise<FastPayAccount> {
  const store = usePaymentStore()
  const customerStore = useCustomerStore()
  const known = () => customerStore.balance.realBalance
  const read = () => customerStore.loadBalance({ force: true }).then(known)
  const [paymentMethods, newest] = await Promise.all([
    store.loadPaymentMethods(),
    ifSoon(read(), patience), // what is missing is counted from what is there now
  ])
  const balance = { known, read, isFresh: newest !== undefined }
  return {
    paymentMethods,
    readPayers: () => store.loadPayers(),
    readPeriods: async () => [],
    recipientLogin: '',
    balance,
  }
}

async function loadLinkedAccount({ token, isVps }: { token: string; isVps: boolean }): Promise<FastPayAccount> {
  const store = usePaymentStore()
  const login = payloadOf(token).customerLogin
  const refuse = () => {
    throw createNamedError({ name: 'LinkedAccountError', message: t('Нет доступа к аккаунту {0}', [login ?? '']) })
  }
  // Without a login the money would go to the own account.
  if (!login) return refuse()
  /** The refused token is the linked account's: it must not end the customer's own session. */
  const asOwner = <T>(asked: Promise<T>) =>
    asked.catch((error: unknown) => {
      if (GlobalErrorHandler.isThrowable(error)) return refuse()
      throw error
    })
  let balance: number | undefined
  const read = async () => (balance = await store.readBalance(token))
  const [paymentMethods] = await Promise.all([
    store.loadPaymentMethods(login),
    // Only a charge without an answer asks for it. Without `ifSoon`, which takes a late refusal for the own session's.
    Promise.race([asOwner(read().catch(GlobalErrorHandler.ignoreUnlessThrowable)), sleep(patience)]),
  ])
  return {
    paymentMethods,
    readPayers: () => asOwner(store.loadPayers(token)),
    readPeriods: async () =>
      getPayablePeriods(await asOwner(loadPaymentPeriods({ isCloud: isVps, token })), Currency.RUB),
    recipientLogin: login,
    balance: { known: () => balance, read: () => asOwner(read()), isFresh: balance !== undefined },
  }
}

/** Everything that the payment form shows; an account that may not be paid for is refused with a message. */
export function loadFastPayAccount(behavior: FastPayBehavior) {
  if ('multiAccount' in behavior) return loadLinkedAccount(behavior.multiAccount)
  if ('service' in behavior) return loadOwnAccount()
  throw new TypeError('Unknown behavior')
}
