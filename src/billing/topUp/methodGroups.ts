import { Country, type PaymentType } from '@/service-definitions/payment.v1'
import { isCardMethod, isSbpMethod, type PaymentMethodModel } from '../paymentModels'

type Ranks = Partial<Record<PaymentType | 'qr' | 'card', number>>
/** What customers of each country choose most comes first. */
const ranks: Record<Country, Ranks> = {
  RU: { qr: -7, BILL: -6, card: -5, YANDEX_WALLET: -4, RECEIPT: -3, ROBOKASSA: -2 },
  OTHER: { card: -6, BILL: -5, RECEIPT: -4, ROBOKASSA: -3 },
  UA: { BILL: -6, RECEIPT: -5, YANDEX_WALLET: -4 },
}
function rankOf(method: PaymentMethodModel, country: Country) {
  const kind = isSbpMethod(method) ? 'qr' : isCardMethod(method) ? 'card' : method.type
  return (kind && ranks[country][kind]) ?? 0
}

/** The methods that have a page, by country; the customer's own part of the world first. */
export function groupMethods(methods: PaymentMethodModel[], isUkrainian: boolean) {
  const countries = [Country.RU, Country.OTHER, Country.UA]
  return (isUkrainian ? countries.reverse() : countries)
    .map((country) => ({
      country,
      methods: methods
        .filter((method) => method.typePath && method.country === country)
        .sort((a, b) => rankOf(a, country) - rankOf(b, country)),
    }))
    .filter((group) => group.methods.length > 0)
}

/** What a method's address says. The currency tells apart methods of one country and type. */
export interface MethodAddress {
  country: string
  type: string
  currency?: string
}

export const findMethod = (methods: PaymentMethodModel[], { country, type, currency }: MethodAddress) =>
  methods.find(
    (method) =>
      method.country?.toLowerCase() === country.toLowerCase() &&
      method.typePath === type &&
      (!currency || method.currency === currency),
  )

/** Cards of other countries are paid through Robokassa, where it is offered. */
export function getMethodLink(method: PaymentMethodModel, all: PaymentMethodModel[]) {
  const country = method.country?.toLowerCase() ?? ''
  const isForeignCard = isCardMethod(method) && method.isOther
  const { typePath: type, currency } = (isForeignCard && findMethod(all, { country, type: 'robokassa' })) || method
  const isFirst = findMethod(all, { country, type })?.currency === currency
  return `/pay/${country}/type/${type}${isFirst ? '' : `?currency=${currency}`}`
}
