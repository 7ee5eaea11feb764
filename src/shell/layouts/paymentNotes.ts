import { t } from '@/core/text/i18n'
import { dropNote, takeNote } from '@/session/pageNotes'
import { showNotification, useNotifications } from '@/uikit/feedback/notifications'
import { formatRoubles } from '@/uikit/text/roubles'

let repeatAdvice = ''

/** With the page its payment dialog has gone, and so has the order that was to go out by itself after the payment. */
export async function tellOfDroppedPayment() {
  const purpose = await takeNote<'order' | 'balance'>('payment')
  const isTold = /^\/pay\/(success|fail)\b/.test(location.pathname) // by the page itself
  if (!purpose || (purpose === 'balance' && isTold)) return
  const message =
    purpose === 'order'
      ? t('Заказ не отправлен. Если вы уже оплатили, повторите его, когда деньги будут на балансе')
      : t('Если вы уже оплатили, дождитесь денег на балансе, прежде чем платить ещё раз')
  const toast = showNotification({ type: 'warning', message, isAboutMoney: true })
  if (purpose === 'order') repeatAdvice = toast
}

/** An order has been accepted since: whoever is still told to repeat it would buy twice. */
export function dropPaymentNote() {
  dropNote('payment')
  useNotifications().closeNotification(repeatAdvice)
}

/** It reloads the page, which then shows the account as it is with the money. */
export async function tellOfPromisedPayment() {
  const sum = await takeNote<number>('promised')
  if (sum === undefined) return
  const message = t('Получен обещанный платеж: {0}', [formatRoubles(sum, { fraction: 0 })])
  showNotification({ type: 'success', message })
}
