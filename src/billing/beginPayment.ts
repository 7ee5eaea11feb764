/** From the chosen method to the gateway: what every payment form does alike. */
import { createNamedError, isAppError } from '@/core/errors/errors'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { PaymentType, YandexWay, type PaymentLocation } from '@/service-definitions/payment.v1'
import { useCustomerStore } from '@/session/customer'
import { openFormWindow, submitHiddenForm } from '@/uikit/browser/downloads'
import { showNotification } from '@/uikit/feedback/notifications'
import { usePaymentCreateStore, type CreatePaymentModel } from './paymentCreateStore'
import type { PaymentMethodModel } from './paymentModels'

/** Paid through a document that opens in a window of its own; the money arrives days later. */
export const isDocumentMethod = ({ type }: Pick<PaymentMethodModel, 'type'>) =>
  type === PaymentType.RECEIPT || type === PaymentType.BILL

/** Without an answer nobody knows whether the card was charged, and a second press would charge it again. */
function warnOfSecondCharge(error: unknown): never {
  if (isAppError(error) || GlobalErrorHandler.isThrowable(error)) throw error
  useCustomerStore()
    .loadBalance({ force: true })
    .catch(() => {})
  throw createNamedError({ message: t('Ответ банка не получен. Проверьте баланс, прежде чем платить ещё раз') })
}

async function create({ type, isOther }: PaymentMethodModel, model: CreatePaymentModel): Promise<PaymentLocation> {
  const store = usePaymentCreateStore()
  switch (type) {
    case PaymentType.LINKED_CARD:
      return store.createLinkedCardPayment(model).catch(warnOfSecondCharge)
    case PaymentType.PAYSELECTION:
      return store.createPayselectionPayment(model)
    case PaymentType.YANDEX_CARD:
      if (isOther) return store.createRobokassaPayment(model)
      return store.createYandexPayment({ ...model, way: YandexWay.CARD })
    case PaymentType.YANDEX_WALLET:
      return store.createYandexPayment({ ...model, way: YandexWay.YANDEX_WALLET })
    case PaymentType.ROBOKASSA:
      return store.createRobokassaPayment(model)
    case PaymentType.RECEIPT:
      return store.createReceiptPayment(model)
    case PaymentType.BILL:
      return store.createBillPayment(model)
    default:
      throw createNamedError({ message: t('Данный метод оплаты недоступен. Воспользуйтесь другим методом') })
  }
}

/** A form sent by GET loses the query of its address, so that travels among the fields. */
export function toGatewayForm({
  url = '',
  method,
  data = {},
}: PaymentLocation): [string, string, Record<string, string>] {
  if (method === 'POST') return [url, method, data]
  const { origin, pathname, searchParams } = new URL(url, location.href)
  return [origin + pathname, 'GET', { ...Object.fromEntries(searchParams), ...data }]
}

/**
 * Begins a payment and takes the customer to where he pays, in this page or in a window of its own. Nothing is returned
 * when he has not got there; then a toast has said why, and he may try again.
 */
export async function beginPayment(
  method: PaymentMethodModel,
  target: 'page' | 'window',
  getModel: () => CreatePaymentModel | Promise<CreatePaymentModel>,
): Promise<PaymentLocation | undefined> {
  const needsGateway = method.type !== PaymentType.LINKED_CARD
  const needsWindow = needsGateway && target === 'window'
  const gateway = needsWindow ? openFormWindow() : undefined
  if (needsWindow && !gateway) return undefined
  try {
    const place = await create(method, await getModel())
    if (!needsGateway) return place
    if (!place.url)
      throw createNamedError({
        message: t('Не удалось перейти к оплате. Попробуйте ещё раз или выберите другой способ оплаты'),
      })
    const form = toGatewayForm(place)
    if (gateway) return gateway.submit(...form) ? place : undefined
    submitHiddenForm(...form)
    return place
  } catch (error) {
    gateway?.close()
    if (!isAppError(error)) throw error
    showNotification({ type: 'error', message: error.message })
    return undefined
  }
}
