import { SslProductType } from '@/core/constants'
import { currentLocale, t } from '@/core/text/i18n'
import type { SslType } from '@/service-definitions/domains.legacy'
import { formatMoney } from '@/uikit/text/formatters'
import type { Domain } from '../../domainModel'
import { namedSubdomains } from '../free/rules'

export function describeType(id: number) {
  const descriptions: Partial<Record<number, string>> = {
    [SslProductType.AlphaSSL]: t('Доступный способ показать, что ваш сайт заслуживает доверия в Интернете.'),
    [SslProductType.AlphaSSLWildcard]: t('Вариант сертификата AlphaSSL, который защитит и все поддомены вашего сайта.'),
    [SslProductType.DVSSL]: t(
      'Подтверждает подлинность основного домена и доменов для почты Exchange со страховым возмещением в случае перехвата данных.',
    ),
    [SslProductType.OVSSL]: t(
      'Доступен только организациям после проверки и не может быть выдан  фишинговым сайтам, что повышает степень доверия клиентов.',
    ),
    [SslProductType.EVSSL]: t(
      'Подходит для отраслей бизнеса, в которых важно доверие клиентов и статус владельца сертификата.',
    ),
  }
  return descriptions[id]
}

/** The back end's order, with EV in the second place. */
export function inShownOrder(types: SslType[]) {
  const isEv = ({ id }: SslType) => id === SslProductType.EVSSL
  const others = types.filter((type) => !isEv(type))
  return [...others.slice(0, 1), ...types.filter(isEv), ...others.slice(1)]
}

export const yearlyPrice = ({ prices }: SslType) => Number(prices?.[0]?.price) || 0

/** Kopecks only where there are any. */
export const formatRoubles = (amount: number) =>
  formatMoney(amount, 'RUB', { locale: currentLocale(), trailingZero: false })

/** Only the wildcard product reaches below the name that it is ordered for. */
export function coveredNames(type: SslType, fqdn: string, domain: Domain) {
  const subdomains = type.id === SslProductType.AlphaSSLWildcard ? namedSubdomains(domain) : []
  const names = [fqdn, ...subdomains.filter((name) => name.endsWith(`.${fqdn}`))]
  return names.flatMap((name) => [name, `www.${name}`])
}
