/** From the chosen method to the gateway: what every payment form does alike. */
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { webAddress } from '@/core/links/addresses'
import { t } from '@/core/text/i18n'
import { PaymentType, YandexWay, type PaymentLocation } from '@/service-definitions/payment.v1'
import { useCustomerStore } from '@/session/customer'
import { openWindowFor, submitHiddenForm, type Destination } from '@/uikit/browser/windows'
import { showNotification } from '@/uikit/feedback/notifications'
import { usePaymentCreateStore, type CreatePaymentModel } from './paymentCreateStore'
import type { PaymentMethodModel } from './paymentModels'

/** Paid through a document that opens in a window of its own; the money arrives days later. */
export const isDocumentMethod = ({ type }: Pick<PaymentMethodModel, 'type'>) =>
  type === PaymentType.RECEIPT || type === PaymentType.BILL

const reloadBalance = () =>
  void useCustomerStore()
    .loadBalance({ force: true })
    .catch(() => {})

export const unansweredChargeText = () => t('Ответ банка не получен. Проверьте баланс, прежде чем платить ещё раз')

/** For a customer who leaves the payment dialog before the charge of his linked card is confirmed. */
export function tellOfCharge() {
  showNotification({
    type: 'info',
    message: t('Платеж отправлен. Проверьте баланс, прежде чем платить ещё раз'),
    isAboutMoney: true,
  })
  reloadBalance()
}

async function create({ type, isOther }: PaymentMethodModel, model: CreatePaymentModel): Promise<PaymentLocation> {
  const store = usePaymentCreateStore()
  switch (type) {
    case PaymentType.LINKED_CARD:
      return attempt(() => store.createLinkedCardPayment(model), { doubt: unansweredChargeText() })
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
      throw new AppError(t('Данный метод оплаты недоступен. Воспользуйтесь другим методом'))
  }
}

function toGateway({ url, method, data }: PaymentLocation): Destination {
  if (url && webAddress(url)) return { address: url, method: method === 'POST' ? 'POST' : 'GET', fields: data }
  throw new AppError(t('Не удалось перейти к оплате. Попробуйте ещё раз или выберите другой способ оплаты'))
}

/**
 * Begins a payment and takes the customer to where he pays, in this page or in a window of its own; one who has left the
 * form meanwhile is taken nowhere. Nothing is returned when he has not got there; then he may try again.
 */
export async function beginPayment(
  method: PaymentMethodModel,
  target: 'page' | 'window',
  getModel: () => CreatePaymentModel | Promise<CreatePaymentModel>,
  hasStayed: () => boolean,
): Promise<PaymentLocation | undefined> {
  let place: PaymentLocation | undefined
  async function findGateway() {
    place = await create(method, await getModel())
    return hasStayed() ? toGateway(place) : undefined
  }
  if (method.type === PaymentType.LINKED_CARD) {
    place = await create(method, await getModel())
    if (hasStayed()) return place
    return void tellOfCharge()
  }
  if (target === 'window')
    return (await openWindowFor(findGateway, { mayGiveUp: true, mayReturn: true })) ? place : undefined
  const gateway = await findGateway()
  if (!gateway) return undefined
  submitHiddenForm(gateway.address, gateway.method, gateway.fields)
  return place
}
