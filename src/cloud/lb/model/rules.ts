/** What the fields of balancers and groups must hold. Each rule gives true or its message. */
import { t } from '@/core/text/i18n'
import type { LbPrivateNetwork, TargetGroupDraft } from '@/service-definitions/lb.v1'
import { readNumber } from '@/uikit/fields/typed'
import { isIpInSubnet, isIpv4 } from '@/uikit/fields/validators'
import { LB_DIGITS_ONLY_PATTERN, LB_NAME_PATTERN } from './constants'
import { isUsablePort } from './groups'

export function validateName(text: string, others: TargetGroupDraft[] = []) {
  const name = text.trim()
  if (!name) return t('Обязательное поле, укажите название.')
  if (!LB_NAME_PATTERN.test(name) || LB_DIGITS_ONLY_PATTERN.test(name))
    return t('Используйте буквы, цифры, пробел, "-" и "_".')
  return !others.some((other) => other.name === name) || t('Группа с таким названием уже есть.')
}

export const validateTargetName = (text: string) =>
  !text.trim() || LB_NAME_PATTERN.test(text.trim()) || t('Используйте буквы, цифры, пробел, "-" и "_".')

export function validatePort(text: string) {
  if (!text) return t('Обязательное поле, укажите порт.')
  return isUsablePort(readNumber(text)) || t('Введите номер порта от 1 до 65535.')
}

export function validateFreePort(text: string, others: TargetGroupDraft[], reserved: number[]) {
  const port = readNumber(text)
  const user = others.find(({ listen_port }) => listen_port === port)
  if (user) return t('Порт {0} уже используется в группе {1}.', [port, user.name])
  return !reserved.includes(Number(port)) || t('Порт {0} зарезервирован. Укажите другой порт.', [port])
}

export const validateCheckPort = (port?: number) =>
  port === undefined || isUsablePort(port) || t('Укажите порт от 1 до 65535.')
export const validateSeconds = (seconds = 0) => seconds > 0 || t('Укажите значение больше 0')
export const validateTimeout = (seconds = 0, interval?: number) =>
  !interval || seconds < interval || t('Таймаут должен быть меньше интервала.')

export function validateOutsideAddress(text: string, taken: (string | undefined)[]) {
  const ip = text.trim()
  if (!ip) return t('Поле обязательное, укажите IP-адрес.')
  if (!isIpv4(ip)) return t('Введите корректный IP-адрес.')
  return !taken.includes(ip) || t('Этот IP уже добавлен.')
}

export function validatePrivateAddress(ip: string | undefined, { subnet, mask }: LbPrivateNetwork) {
  if (!subnet || !mask) return t('Укажите корректный IP-адрес')
  if (!ip) return t('В приватной подсети нет свободных адресов. Освободите адрес или выберите публичный доступ.')
  if (isIpv4(ip) && isIpInSubnet(ip, subnet, mask)) return true
  return t('Укажите IP из подсети {0} в формате {1}', [`${subnet}/${mask}`, subnet.replace(/\.0$/, '.1')])
}
