import { Country, PaymentType } from '@/service-definitions/payment.v1'
import { isCardMethod, isSbpMethod, type PaymentMethodModel } from '../paymentModels'

const places: Partial<Record<PaymentType, number>> = {
  LINKED_CARD: -110,
  YANDEX_WALLET: -80,
  ROBOKASSA: -70,
  RECEIPT: 100,
  BILL: 110,
}
function placeOf(method: PaymentMethodModel) {
  if (isSbpMethod(method)) return -100
  if (isCardMethod(method)) return -90
  return method.type ? places[method.type] : undefined
}

/** The methods that the payment dialog knows how to use, the quickest first. */
export const getOfferedMethods = (methods: PaymentMethodModel[]) =>
  methods
    .map((method) => ({ method, place: placeOf(method) }))
    .filter((entry): entry is { method: PaymentMethodModel; place: number } => entry.place !== undefined)
    .sort((a, b) => a.place - b.place)
    .map(({ method }) => method)

/** The countries whose ways to pay are offered, in the order of their tabs. */
export const countries = [Country.RU, Country.OTHER, Country.UA]

export const getDefaultMethod = (methods: PaymentMethodModel[]) =>
  methods.find((method) => method.default) ?? methods[0]
