import { t } from '@/core/text/i18n'
import type { SslType } from '@/service-definitions/domains.legacy'
import { toPrice } from '@/uikit/text/prices'
import type { Domain } from '../../domainModel'
import { namedSubdomains } from '../free/rules'

/** The back end's numbers of the certificates on sale. */
export enum SslProductType {
  LetsEncrypt = 0,
  AlphaSSL = 94,
  AlphaSSLWildcard = 95,
  DVSSL = 96,
  OVSSL = 97,
  EVSSL = 98,
}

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

export const yearlyPrice = ({ prices }: SslType) => toPrice(prices?.[0]?.price)

/** Only the wildcard product reaches below the name that it is ordered for, and no more than one level. */
export function coveredNames(type: SslType, fqdn: string, domain: Domain) {
  const subdomains = type.id === SslProductType.AlphaSSLWildcard ? namedSubdomains(domain) : []
  const below = subdomains.filter((name) => name.slice(name.indexOf('.') + 1) === fqdn)
  return [...new Set([fqdn, `www.${fqdn}`, ...below])]
}
