/** The bank's own pages: here the customer pays or gives up, and is sent back to the panel. */
import { escapeHtml } from '@/core/text/html'
import { formatMoney } from '@/uikit/text/formatters'
import { implementOpenPath, type Call } from '../server/implement'
import { decidePayment, paymentByKey, type Payment } from '../account/payments'

const texts = {
  ru: {
    title: 'Платёжный шлюз',
    to: 'Пополнение счёта {0} в Zorun',
    pay: 'Оплатить',
    cancel: 'Отменить',
    paid: 'Платёж принят',
    cancelled: 'Платёж отменён',
    back: 'Вернитесь в панель управления.',
    unknown: 'Такого платежа нет',
  },
  en: {
    title: 'Payment gateway',
    to: 'Top-up of the account {0} at Zorun',
    pay: 'Pay',
    cancel: 'Cancel',
    paid: 'The payment is accepted',
    cancelled: 'The payment is cancelled',
    back: 'Return to the control panel.',
    unknown: 'There is no such payment',
  },
}
/**
 * The value may be bare or begin with an encoded quote, so zorun_language=en and
 * zorun_language=%22en%22 both give English. With no cookie, or with another value, the page is in
 * Russian.
 */
const languageOf = (call: Call) => (/zorun_language=(%22)?en/.test(call.headers.cookie?.toString() ?? '') ? 'en' : 'ru')

/**
 * The content goes into the page as it stands, so a caller has to escape whatever did not come
 * from the texts above.
 */
const page = (language: 'ru' | 'en', content: string) => `<!doctype html>
<html lang="${language}">
<meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${texts[language].title}</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 22rem; margin: 15vh auto; padding: 0 1rem; text-align: center }
  strong { display: block; font-size: 2rem; margin: 1rem 0 }
  button { font: inherit; padding: .5rem 1.5rem; margin: .25rem }
</style>
${content}
</html>`

/**
 * Serves both the first visit and a form sent here, since the key is read from the request's
 * fields in either case. The form carries the key on to decide in a hidden field.
 */
function showPayment({ payment: key }: Record<string, unknown>, _: unknown, call: Call) {
  const language = languageOf(call)
  const text = texts[language]
  const payment = paymentByKey(key)
  if (!payment) return call.fail(404, page(language, `<p>${text.unknown}</p>`))
  return page(
    language,
    `<h1>${text.title}</h1>
    <p>${text.to.replace('{0}', escapeHtml(payment.recipient.login))}</p>
    <strong>${formatMoney(payment.amount, payment.currency, { locale: language })}</strong>
    <form method="post" action="/gateway/decide">
      <input type="hidden" name="payment" value="${payment.key}">
      <button name="answer" value="pay">${text.pay}</button>
      <button name="answer" value="cancel">${text.cancel}</button>
    </form>`,
  )
}

/** A payment from a dialog has its own window, which reports and closes; one from the payment page leads back there. */
function wayBack({ source, returnUrl, id }: Payment, isPaid: boolean) {
  // This text is stringified once more below to become a literal inside the script, so the opener
  // receives a string that it has to parse, not an object.
  const message = JSON.stringify({ name: 'pay-gateway-complete', paymentId: id, status: isPaid ? 'success' : 'error' })
  if (source === 'CP_MODAL' || !returnUrl)
    return `window.opener?.postMessage(${JSON.stringify(message)}, location.origin); window.close()`
  // Only the path: a return address leads to this host and to no other.
  const path = new URL(returnUrl).pathname.replace(/\/+$/, '')
  // Query and hash are dropped, and slashes at the end are cut so that none is doubled: a return
  // address with the path /pay/ leads to /pay/success or /pay/fail.
  return `location.replace(location.origin + ${JSON.stringify(`${path}/${isPaid ? 'success' : 'fail'}`)})`
}

function decide({ payment: key, answer }: Record<string, unknown>, _: unknown, call: Call) {
  const language = languageOf(call)
  const text = texts[language]
  const payment = paymentByKey(key)
  if (!payment) return call.fail(404, page(language, `<p>${text.unknown}</p>`))
  // Only the exact answer "pay" pays; a missing or unknown answer counts as giving up.
  const isPaid = answer === 'pay'
  // The decision is recorded before the page is built, because its script sends the customer
  // straight back to the panel.
  decidePayment(payment, isPaid)
  // Scripts in a page read "</script>" wherever it stands.
  const script = wayBack(payment, isPaid).replaceAll('<', '\\u003c')
  return page(language, `<h1>${isPaid ? text.paid : text.cancelled}</h1><p>${text.back}</p><script>${script}</script>`)
}

export default [
  ...implementOpenPath('GET', '/gateway/pay', showPayment),
  ...implementOpenPath('POST', '/gateway/pay', showPayment),
  ...implementOpenPath('POST', '/gateway/decide', decide),
]
