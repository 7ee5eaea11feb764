/** Rules and tests for what customers type. A rule gives true or the message to show under the field. */
import { parseAddress } from '@/core/links/addresses'
import { t } from '@/core/text/i18n'
import { toAsciiDomain, toUnicode } from '@/core/text/domainNames'
import { readCode, readPhone, trimmed } from './typed'

type Rule = (value: unknown) => true | string

/** A cleared field holds null. */
const toText = (value: unknown) => String(value ?? '')

/** With the code of its country, or as it is called inside Russia. */
const hasCountry = (phone: unknown) => trimmed(phone).startsWith('+') || /^\+7\d{10}$/.test(readPhone(phone))

export function useValidators() {
  const validateRequired: Rule = (value) =>
    (trimmed(value) !== '' && !Number.isNaN(value)) || t('Поле обязательно для заполнения')
  const validatePhone: Rule = (value) => hasCountry(value) || t('Введите номер в формате +79991234567')
  const validatePhoneOptional: Rule = (value) => !trimmed(value) || validatePhone(value)
  /** For a password: a blank that was copied along is seen by nobody, and without it the password is another one. */
  const validateEdges: Rule = (value) =>
    toText(value) === trimmed(value) || t('Уберите пробел в начале или в конце пароля')
  const validateMaxLength =
    (max: number): Rule =>
    (value) =>
      toText(value).length <= max || t('Максимум {0} символов', [max])
  const validateRegex =
    (pattern: RegExp, message?: string): Rule =>
    (value) =>
      toText(value).search(pattern) >= 0 || !toText(value) || (message ?? t('Поле невалидно'))

  const validateUrl =
    ({ protocol }: { protocol?: string } = {}): Rule =>
    (value) => {
      const address = toText(value)
      const url = parseAddress(address)
      if (!address || (url && (!protocol || url.protocol === protocol))) return true
      return protocol && (url || !address.startsWith(protocol))
        ? t('Введите корректный URL, начинающийся с {0}//.', [protocol])
        : t('Введите корректный URL')
    }

  return {
    validateRequired,
    validatePhone,
    validatePhoneOptional,
    validateEdges,
    validateMaxLength,
    validateRegex,
    validateUrl,
  }
}

/** A whole number; `readPhone` gives what is sent. */
export const isPhone = (phone: unknown) => hasCountry(phone) && /^\+\d{6,19}$/.test(readPhone(phone))

export const isIntegerString = (text: string) => /^\d+$/.test(text)
export const isByte = (text: string) => isIntegerString(text) && Number(text) <= 255
export const isPort = (text: string) => isIntegerString(text) && Number(text) <= 65_535

/** Without leading zeros, which some programs read as octal numbers. */
export const isIpv4 = (text: string) =>
  /^(\d+\.){3}\d+$/.test(text) && text.split('.').every((part) => isByte(part) && String(Number(part)) === part)

export const isIpv6Address = (text: string) =>
  /^[\da-f:.]+$/i.test(text) && parseAddress(`http://[${text}]/`) !== undefined

/** An address, or a network written as address and prefix: 10.0.0.0/8. */
export function isIpv4OrNetwork(text: string) {
  const [address, prefix, ...rest] = text.split('/')
  return isIpv4(address) && !rest.length && (prefix === undefined || (isIntegerString(prefix) && Number(prefix) <= 32))
}

/** The network that an entry names: 203.0.113.0/24 for "203.0.113.9/24". An address is a network of its own. */
export function networkOf(entry: string) {
  const [address = '', prefix = '32'] = entry.split('/')
  const size = 2 ** (32 - Number(prefix))
  const first = Math.floor(toIpv4Number(address) / size) * size
  return `${[24, 16, 8, 0].map((bits) => Math.floor(first / 2 ** bits) % 256).join('.')}/${prefix}`
}

/**
 * For a list of those who may come in. "203.0.113.9/24" looks like one's own address and lets 255 strangers in, so a network is
 * taken only where it is written as that.
 */
export function validateAllowedNetwork(entry: string) {
  const network = networkOf(entry)
  if (!entry.includes('/') || entry === network) return true
  if (entry.endsWith('/0')) return t('Так доступ получат все. Укажите адрес без «/0»')
  return t('Так откроется вся сеть {0}. Укажите её, если она и нужна, или адрес без «/»', [network])
}

const toIpv4Number = (address: string) => address.split('.').reduce((sum, part) => sum * 256 + Number(part), 0)

/** Both addresses agree in their first `prefixLength` bits. */
export function isIpInSubnet(address: string, network: string, prefixLength: number) {
  const networkSize = 2 ** (32 - prefixLength)
  return Math.floor(toIpv4Number(address) / networkSize) === Math.floor(toIpv4Number(network) / networkSize)
}

const privateNetworks = ['10.0.0.0/8', '172.16.0.0/12', '192.168.0.0/16', '127.0.0.0/8', '169.254.0.0/16']

/** Reachable from nowhere but its own network or machine. */
export const isPrivateIpv4 = (text: string) =>
  isIpv4(text) &&
  privateNetworks.some((entry) => {
    const [network, prefix] = entry.split('/')
    return isIpInSubnet(text, network, Number(prefix))
  })

/** As people read it; every name ends in letters, so that no IP address counts as one. */
const hostName = /^([\p{L}\p{M}\p{N}-]+\.)+\p{L}[\p{L}\p{M}\p{N}-]+$/u
/** Names of DNS records also hold underscores: _dmarc, selector1._domainkey. */
const recordName = /^([\p{L}\p{M}\p{N}_-]+\.)+\p{L}[\p{L}\p{M}\p{N}-]+$/u

function isLabel(label: string) {
  if (label.length > 63 || !/^[a-z\d_]([a-z\d_-]*[a-z\d_])?$/i.test(label)) return false
  return toUnicode(label.toLowerCase()).slice(2, 4) !== '--' // kept free for encoded labels
}

/**
 * The second argument plays no part: lists hand their index over. `allowWildcard` is for names of DNS records; a leading
 * "*" is no label, so the functions below cut it off first.
 */
export function isDomainName(name: string, _index?: unknown, allowWildcard = false) {
  try {
    const ascii = toAsciiDomain(name)
    const readable = ascii === name ? toUnicode(name) : name
    const pattern = allowWildcard ? recordName : hostName
    return pattern.test(readable) && ascii.length < 256 && ascii.split('.').every(isLabel)
  } catch {
    return false
  }
}

export const isDomainNameWithWildcard = (name: string) => isDomainName(name, undefined, true)

/** The part before the "@" as mail servers commonly take it: a Cyrillic letter there is a slip of the keyboard. */
export function isEmail(text: string) {
  const [, mailbox = '', domain = ''] = /^([^@]+)@([^@]+)$/.exec(text) ?? []
  return /^[\w!#$%&'*+/=?^`{|}~-]+(\.[\w!#$%&'*+/=?^`{|}~-]+)*$/.test(mailbox) && isDomainName(domain)
}

/** Stricter than `isEmail`: what the accounting system takes. "рф" is "xn--p1ai" there. */
export const isBillingEmail = (text: string) =>
  /^[a-z\d]([\w.-]*[a-z\d])?@([a-z\d][\w-]*[a-z\d]\.)+([a-z]{2,9}|xn--[a-z\d-]+)$/i.test(toAsciiDomain(text))

export const isSubdomainOf = (name: string, parent: string) => isDomainName(name) && name.endsWith(`.${parent}`)

export const startsWithWildcard = (name?: string | null) => toText(name).trim().startsWith('*')

/** The name of a DNS record inside its zone: "www", "*", "*.shop". */
export function isValidSubzoneName(name: string, zone: string) {
  const labels = name.split('.').slice(startsWithWildcard(name + zone) ? 1 : 0)
  return isDomainNameWithWildcard([...labels, zone].join('.'))
}

/** A name, or "*" and a name below a zone of the customer's own. */
export function isValidWildcard(name: string, maxLabels = 3) {
  if (!startsWithWildcard(name)) return isDomainName(name)
  const labels = name.split('.')
  return labels.length >= 3 && labels.length <= maxLabels && isDomainName(labels.slice(1).join('.'))
}

export function isDomainOrIp(value: string) {
  if (isIpv4(value) || isIpv6Address(value)) return true
  try {
    return /^([a-z\d_-]+\.)*[a-z\d][a-z\d_-]+\.([a-z]{2,63}|xn--[a-z\d-]{1,59})$/i.test(toAsciiDomain(value))
  } catch {
    return false
  }
}

const checkDigit = (digits: number[], weights: number[]) =>
  (weights.reduce((sum, weight, index) => sum + weight * digits[index], 0) % 11) % 10

/** Taxpayer number of an organisation (10 digits) or a person (12), by its check digits. */
export function isInn(value: string | number) {
  const text = readCode(value)
  const digits = Array.from(text, Number)
  if (!isIntegerString(text)) return false
  if (digits.length === 10) return digits[9] === checkDigit(digits, [2, 4, 10, 3, 5, 9, 4, 6, 8])
  return (
    digits.length === 12 &&
    digits[10] === checkDigit(digits, [7, 2, 4, 10, 3, 5, 9, 4, 6, 8]) &&
    digits[11] === checkDigit(digits, [3, 7, 2, 4, 10, 3, 5, 9, 4, 6, 8])
  )
}

/** Code of an organisation's registration with the tax authority. */
export const isKpp = (value: string) => /^\d{4}[\dA-Z]{2}\d{3}$/.test(readCode(value))
/** Code of a Russian bank. */
export const isBik = (value: string) => /^\d{9}$/.test(readCode(value))
export const isAccountNumber = (value: string) => /^\d{20}$/.test(readCode(value))
