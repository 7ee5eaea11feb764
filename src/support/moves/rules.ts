import { t } from '@/core/text/i18n'
import { readHost } from '@/uikit/fields/typed'
import { isDomainOrIp, isPort } from '@/uikit/fields/validators'

const domainPattern =
  /^([a-zA-Z0-9а-яёА-Я]([a-zA-Z0-9а-яёА-Я-]{0,65}[a-zA-Z0-9а-яёА-Я])?\.)+([a-zA-Z0-9а-яёА-Я]{2,15}|xn--[\w-]+)\/?$/

export function validateDomains(domains: string[]) {
  const wrong = domains.filter((name) => !domainPattern.test(name))
  return !wrong.length || `${t('Некорректный домен')}: ${wrong.join(', ')}`
}

export const validateHost = (host: string) =>
  isDomainOrIp(readHost(host)) || t('Укажите домен в формате «{0}» или IP-адрес', ['example.com'])

export const validatePort = (port: string) => (isPort(port) && Number(port) > 0) || t('Некорректное значение')
