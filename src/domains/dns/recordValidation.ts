import { t } from '@/core/text/i18n'
import type { DnsRecord } from '@/service-definitions/dns.legacy'
import {
  isByte,
  isDomainNameWithWildcard,
  isIntegerString,
  isIpv4,
  isIpv6Address,
  isPort,
  isValidSubzoneName,
} from '@/uikit/fields/validators'
import { APEX, bareText, CaaTag, DOMAIN_NAME_FIELDS } from './dnsModel'

const authority = /^([a-z\d-]{0,62}[a-z\d]\.)*(?!-)[a-z\d-]{0,62}[a-z\d]\.[a-z\d-]{2,30}(;\s?[a-z\d]+=[a-z\d]+)*$/i
const reportMailbox = /^mailto:[a-z\d][\w.-]*@[a-zа-я\d][a-zа-я\d.-]*\.[a-zа-я]{2,9}$/i
const reportUrl = /^https?:\/\/[a-z\d]/

function validateCaaValue(tag: unknown, value: string) {
  if (tag === CaaTag.Issue || tag === CaaTag.Issuewild)
    return (
      value === ';' ||
      authority.test(value) ||
      t('Введите домен центра сертификации с параметрами. Поле заполняется без кавычек')
    )
  if (tag !== CaaTag.Iodef || reportMailbox.test(value) || reportUrl.test(value)) return true
  return t('Заполните поле в формате mailto:{0} или url начинающийся с http или https. Поле заполняется без кавычек', [
    'admin@example.com',
  ])
}

export function validateTxtData(value: string) {
  // 'shop.ru. IN TXT "v=spf1 …"': guides and mail servers give whole lines to copy, whose tabs the field may drop
  if (/^[^"=]*(IN\s*TXT|TXT[\s(]*("|v=))/.test(value)) return t('Введите только текст записи, без имени и типа')
  return /^\p{ASCII}+[^\\]$/u.test(bareText(value)) || t('Некорректное значение')
}
export const validateSubzoneName = (name: string, zone: string) =>
  isValidSubzoneName(name, zone) || t('Некорректное имя подзоны')
export const validateIpv4 = (value: string) => isIpv4(value) || t('Укажите значение в формате 0.0.0.0')

/** True, or what is wrong with a data field of the record or with its "NAME". */
export function validateDnsRecordField({ TYPE, NAME, RDATA }: DnsRecord, field: string, zone = ''): true | string {
  const value = String(RDATA[field] ?? '')
  if (DOMAIN_NAME_FIELDS.includes(field))
    return isDomainNameWithWildcard(value.replace(/\.$/, '')) || t('Введите корректный домен')
  switch (field) {
    case 'NAME':
      return NAME === APEX || validateSubzoneName(NAME, zone)
    case 'ADDRESS':
      if (TYPE !== 'AAAA') return validateIpv4(value)
      return isIpv6Address(value) || t('Укажите корректный адрес в формате IPv6')
    case 'FLAGS':
      return isByte(value) || t('Введите целое число от 0 до 255')
    case 'TAG':
      return true
    case 'VALUE':
      return validateCaaValue(RDATA.TAG, value)
    case 'SERIAL':
    case 'REFRESH':
    case 'RETRY':
    case 'EXPIRE':
    case 'MINIMUM':
      return isIntegerString(value) || t('Введите целое число')
    case 'PREFERENCE':
    case 'PRIORITY':
    case 'WEIGHT':
    case 'PORT':
      return isPort(value) || t('Введите целое число в диапазоне от 0 до 65535')
    case 'TXTDATA':
      return validateTxtData(value)
    case 'SERVICE':
      return /^_[a-z\d]+(-[a-z\d]+)?$/.test(value) || t('Введите строку вида _service')
    case 'PROTO':
      return /^_[a-z]+$/.test(value) || t('Введите строку вида _proto')
    default:
      return t('Введите корректное значение')
  }
}
