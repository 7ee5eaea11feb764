/** Who orders a certificate, as the authority wants to read it: in Latin letters. */
import { t } from '@/core/text/i18n'
import { DomainPersonType, type DomainPerson } from '@/service-definitions/domainPersons'
import {
  SslCertificateOwnerType,
  SslIpOption,
  type BuySslCertificateRequest,
} from '@/service-definitions/domains.legacy'
import { toLatinLetters } from '@/uikit/text/transliterate'
import { joinPhone } from '../../persons/fields/rules'

/** The authority asks for approval at no other addresses. */
export const approvalAddresses = (fqdn: string) =>
  ['admin', 'administrator', 'hostmaster', 'postmaster', 'webmaster'].map((mailbox) => `${mailbox}@${fqdn}`)

export const newBuyer = (fqdn: string) => ({
  first_name: '',
  last_name: '',
  email: approvalAddresses(fqdn)[0]!,
  phone: '',
  country: 'RU',
  city: '',
  address: '',
  postal: '',
  fqdn,
  ip: SslIpOption.DontUse as string,
  org_name: '',
  type: SslCertificateOwnerType.Physical as string,
})
export type Buyer = ReturnType<typeof newBuyer>

export function fromRegistrant(person: DomainPerson): Partial<Buyer> {
  const { post_address: home, international_post_address: abroad } = person
  const { street, house, building, frame, flat, additional_info } = abroad ?? {}
  const contacts = {
    phone: person.sms_security_phone?.number ?? '',
    postal: home?.postal_code ?? '',
    address: [street, house, building, frame, flat, additional_info].filter(Boolean).join(', '),
    city: abroad?.city || abroad?.locality || '',
    country: home?.country_code || 'RU',
  }
  if (person.person_type === DomainPersonType.LegalEntity) {
    const org_name = (person.international_company_name ?? '').replace(/["'«»“”„]/g, '') // the authority takes no quotes
    return { ...contacts, type: SslCertificateOwnerType.Org, org_name }
  }
  const [last = '', first = ''] = (person.full_name ?? '').trim().split(/\s+/)
  return {
    ...contacts,
    first_name: person.international_first_name || toLatinLetters(person.first_name || first),
    last_name: person.international_last_name || toLatinLetters(person.last_name || last),
  }
}

export function toOrderRequest(buyer: Buyer, ssl: string): BuySslCertificateRequest {
  const { fqdn, type, ip } = buyer
  const trimmed = Object.fromEntries(Object.entries(buyer).map(([name, value]) => [name, value.trim()]))
  const phone = buyer.phone.trim().replace(/^[78]/, '+7')
  const isNew = ip === SslIpOption.New
  return {
    person: { ...trimmed, ssl, phone: joinPhone(phone.replace(/[\s()\p{Pd}]+/u, '.')) },
    order: {
      fqdn,
      type,
      subtype: ssl,
      ip: isNew || ip === SslIpOption.DontUse ? '' : ip,
      ...(isNew && { buy_ip: true }),
    },
  }
}

const allOf = (...verdicts: (true | string)[]) => verdicts.filter((verdict) => verdict !== true).join('; ') || true

export const validateName = (name: string) =>
  allOf(
    /^[a-z ]+$/i.test(name.trim()) || t('Допускаются только английские буквы'),
    /^\w+$/.test(name.trim()) || t('Должно быть указано только одно слово, без пробелов'),
  )

export const validateAddress = (text: string) =>
  /^[a-z\d.,\s-]+$/i.test(text.trim()) || `${t('Допускаются только английские буквы, цифры и символы')} . - ,`

export const validateCity = (city: string) =>
  allOf(validateAddress(city), city.trim().length <= 31 || t('Должно быть указано не более 31 символа'))
