import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { isDomainName, isIpv4 } from '@/uikit/fields/validators'

export function validateOrigin(origin: string) {
  if (!origin) return t('Поле обязательно для заполнения')
  if (origin === '*') return true
  if (!/^https?:\/\//i.test(origin)) return t('Домен или IPv4 должен быть указан вместе с протоколом')
  if (origin.endsWith('/')) return t('URL не должен содержать символ / в конце')
  const [, host = '', port] = /^https?:\/\/(.*?)(?::(\d+))?$/i.exec(origin) ?? []
  const isAddress = (isDomainName(host) || isIpv4(host)) && Number(port ?? 0) < 65_536
  return isAddress || t('Некорректный домен или IPv4')
}

/** As browsers name a site: in small Latin letters, without the usual port. A rule in other words never fits. */
export const toSentOrigin = (origin: string) => (origin === '*' ? origin : new URL(origin).origin)
export const toShownOrigin = (origin = '') => origin.replace(/[^/:]+(?=(:\d+)?$)/, toShownName)
