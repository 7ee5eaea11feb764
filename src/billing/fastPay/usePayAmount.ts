import { computed, ref, watch, type Ref } from 'vue'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { Currency, PaymentType } from '@/service-definitions/payment.v1'
import { roundUp } from '@/uikit/text/formatters'
import { checkAmount, convertRoubles, getAmountFraction, getMinAmount, readAmount } from '../amounts'
import type { PaymentMethodModel } from '../paymentModels'
import { usePaymentStore } from '../paymentStore'

/**
 * The amount in the payment dialog. What is needed is known in roubles and offered in the money of the chosen method.
 * Hryvnias alone are typed as roubles and converted when they are sent; the customer sees that sum before.
 */
export function usePayAmount(
  method: Readonly<Ref<PaymentMethodModel | undefined>>,
  /** May become known while the dialog is open. */
  neededRoubles: () => number | undefined,
) {
  const store = usePaymentStore()
  const isConverted = computed(
    () => method.value?.currency === Currency.UAH && method.value.type !== PaymentType.YANDEX_WALLET,
  )
  /** The money in which the customer types the amount. */
  const currency = computed<Currency>(() => {
    const { currency: own, type } = method.value ?? {}
    return !own || own === Currency.UAH || type === PaymentType.YANDEX_WALLET ? Currency.RUB : own
  })

  const amount = ref('')
  let isTyped = false
  let typedRoubles: number | undefined

  function offer() {
    const roubles = typedRoubles ?? neededRoubles()
    const converted = roubles && convertRoubles(roubles, currency.value, store.currencyRates)
    amount.value = converted ? String(Math.max(converted, getMinAmount(currency.value))) : ''
    isTyped = false
  }
  function setAmount(text: string | null) {
    amount.value = text ?? ''
    isTyped = true
    if (currency.value === Currency.RUB) typedRoubles = roundUp(readAmount(text) || 0, 0)
  }
  watch(currency, offer, { immediate: true })
  watch(
    () => [store.currencyRates, neededRoubles()],
    () => isTyped || offer(),
  )
  watch(
    () => isConverted.value || currency.value !== Currency.RUB,
    // Without rates nothing is offered, and the customer types the amount himself.
    (needsRates) => needsRates && store.loadCurrencyRates(false).catch(() => {}),
    { immediate: true },
  )

  const rule = (value: unknown) =>
    checkAmount(value, method.value ?? { type: null }, currency.value, store.currencyRates)

  /** The very sum that goes to the gateway; nothing while it can't be told. */
  const charge = computed(() => {
    if (!method.value || rule(amount.value) !== true) return undefined
    if (!isConverted.value) return { amount: readAmount(amount.value), currency: currency.value }
    const fraction = getAmountFraction(method.value)
    const converted = convertRoubles(readAmount(amount.value), Currency.UAH, store.currencyRates, fraction)
    return converted ? { amount: converted, currency: Currency.UAH } : undefined
  })

  /** The sum at today's rate. It is the one that the customer has `seen`, or he is asked to look again. */
  async function confirmCharge(seen: number | undefined) {
    if (isConverted.value) await store.loadCurrencyRates()
    if (!charge.value) throw new AppError(t('Не удалось узнать курс валюты. Выберите другой способ оплаты'))
    if (charge.value.amount !== seen) throw new AppError(t('Курс валюты изменился. Проверьте сумму и повторите оплату'))
    return charge.value
  }

  return { amount, currency, setAmount, rule, charge, confirmCharge }
}
