import { t } from '@/core/text/i18n'
import { isByte, isIpInSubnet, isPrivateIpv4, validateAllowedNetwork } from '@/uikit/fields/validators'

const IPV4_PREFIX_BITS = 32

function parse(text: string) {
  const [address = '', prefix = IPV4_PREFIX_BITS] = text.split('/')
  return { address, parts: address.split('.'), prefix: Number(prefix) }
}

const hasAllowedForm = (text: string) =>
  /^((\d{1,3}|\*)\.){3}(\d{1,3}|\*)(\/([12]?\d|3[0-2]))?$/.test(text) &&
  parse(text).parts.every((part) => part === '*' || isByte(part))

/** Two networks overlap when the wider holds the other. One with a "*" has no number, and so overlaps nothing. */
export function overlapsAllowedList(text: string, list: string[]) {
  const own = parse(text)
  return list.map(parse).some(({ address, prefix }) => isIpInSubnet(own.address, address, Math.min(own.prefix, prefix)))
}

const isLocalNetworkAddress = (text: string) =>
  isPrivateIpv4(
    parse(text)
      .parts.map((part) => Number(part) || 0)
      .join('.'),
  )

export function validateAllowedIp(text: string, list: string[]) {
  if (!text) return t('Поле обязательно для заполнения')
  if (!hasAllowedForm(text)) return t('Неверный формат адреса')
  if (overlapsAllowedList(text, list)) return t('Данная подсеть уже входит полностью или частично в добавленные ранее')
  if (isLocalNetworkAddress(text)) return t('Введенный адрес принадлежит к локальной сети')
  return text.includes('*') || validateAllowedNetwork(toAllowedEntry(text))
}

/** With its prefix, and without leading zeros, for which some programs would let another address in. */
export function toAllowedEntry(text: string) {
  const { parts, prefix } = parse(text)
  return `${parts.map((part) => (part === '*' ? part : Number(part))).join('.')}/${prefix}`
}
