import { t } from '@/core/text/i18n'
import { isDomainName, isIpv4 } from '@/uikit/fields/validators'

export function validateOrigin(origin: string) {
  if (!origin) return t('Поле обязательно для заполнения')
  if (origin === '*') return true
  if (!/^https?:\/\//.test(origin)) return t('Домен или IPv4 должен быть указан вместе с протоколом')
  if (origin.endsWith('/')) return t('URL не должен содержать символ / в конце')
  const host = origin.replace(/^https?:\/\/|:\d+/g, '')
  return isDomainName(host) || isIpv4(host) || t('Некорректный домен или IPv4')
}
