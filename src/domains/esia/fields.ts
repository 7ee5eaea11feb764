/** The portal's and the registrar's data in words. What matches is the back end's decision. */
import { t } from '@/core/text/i18n'
import type { IdentityAddress, IdentityInfo, OrgInfo, UserInfo } from '@/service-definitions/esiaProtected'
import { findByCode } from '@/uikit/fields/countries'
import { formatStreetLine } from '../persons/fields/address'
import { toShownDate } from '../persons/fields/personFields'
import { joined } from '../persons/rows/personRows'

export interface Field {
  label: string
  value: string
  /** In a card of two columns. */
  span?: 'full' | 'half'
}
export interface CompareRow {
  label: string
  current: string
  gosuslugi: string
  isMatch: boolean
}

/** The portal's record of a person. The registrar names the kinds of document otherwise. */
type Person = Omit<UserInfo, 'identity_document'> & {
  identity_document?: Omit<NonNullable<UserInfo['identity_document']>, 'type'> & { type?: string | number }
}

const toDisplayDate = (date: string | undefined) => toShownDate(date ?? '')

export function docTypeLabel(type: string | number = '') {
  if (['RU_PASSPORT', 'RF_PASSPORT', 1].includes(type)) return t('Паспорт РФ')
  if (['FOREIGN_DOCUMENT', 2].includes(type)) return t('Документ иностранного гражданина')
  return ['INTERNATIONAL_PASSPORT', 3].includes(type) ? t('Загранпаспорт РФ') : ''
}

export const countryName = (code: string | undefined) => findByCode(code ?? '')?.name ?? '-'

const formatAddress = (address: IdentityAddress | undefined) =>
  formatStreetLine({
    STREET: address?.address_str,
    HOUSE: address?.house,
    BUILDING: address?.building,
    FRAME: address?.frame,
    FLAT: address?.flat,
  })

export const formatDocument = (person: Person | undefined) =>
  joined([person?.identity_document?.series, person?.identity_document?.number]) || (person?.document ?? '')

export const buildAdministratorFields = (info: IdentityInfo | undefined): Field[] => [
  { label: t('Название организации'), value: info?.org_info?.name ?? '' },
  { label: t('ИНН'), value: info?.org_info?.inn ?? '' },
]

const personFields = (person: Person | undefined): Field[] => [
  { label: t('ФИО'), value: person?.fio ?? '' },
  { label: t('Серия и номер паспорта'), value: formatDocument(person) },
  { label: t('Дата рождения'), value: toDisplayDate(person?.birthday) },
]

export const buildGosuslugiFields = (info: IdentityInfo | undefined, isPhysical = true) =>
  isPhysical ? personFields(info?.registry_user_info) : buildAdministratorFields(info)

/** What `not_matched_fields` may call each row, in the rows' order. */
const comparedNames = {
  person: [['fio'], ['document', 'identity_document', 'series', 'number'], ['birthday']],
  organisation: [['name'], ['inn']],
}

export function buildCompareRows(org: OrgInfo | undefined, info: IdentityInfo | undefined, isPhysical = true) {
  const portalOrg = { name: org?.name ?? info?.registry_user_info?.fio, inn: org?.inn }
  const current = isPhysical ? personFields(info?.user_info) : buildAdministratorFields(info)
  const portal = isPhysical ? buildGosuslugiFields(info) : buildAdministratorFields({ org_info: portalOrg })
  const names = comparedNames[isPhysical ? 'person' : 'organisation']
  return current.map(({ label, value }, row): CompareRow => ({
    label,
    current: value || '—',
    gosuslugi: portal[row]!.value || '—',
    isMatch: !names[row]!.some((name) => info?.not_matched_fields?.includes(name)),
  }))
}

const full = (label: string, value?: string): Field => ({ label, value: value || '—', span: 'full' })
const half = (label: string, value?: string): Field => ({ label, value: value || '—', span: 'half' })

export function personCard(person: Person | undefined, isSoleTrader = false) {
  const document = person?.identity_document
  return [
    full(t('ФИО'), person?.fio),
    ...(isSoleTrader ? [full(t('ИНН'), person?.inn)] : []),
    half(t('Страна'), countryName(person?.address?.country_code)),
    half(t('Тип документа'), docTypeLabel(document?.type)),
    full(t('Кем выдан документ'), document?.issued_by),
    half(t('Серия и номер документа'), formatDocument(person)),
    half(t('Код подразделения'), document?.issue_id),
    half(t('Дата выдачи документа'), toDisplayDate(document?.issue_date)),
    half(t('Дата рождения'), toDisplayDate(person?.birthday)),
    full(t('Адрес'), formatAddress(person?.address)),
    half(t('Почтовый индекс'), person?.address?.postal_code),
    half(t('Номер телефона'), person?.phone?.number),
    full(t('E-Mail'), person?.email),
  ]
}

export const organisationCard = (org: OrgInfo | undefined) => [
  full(t('Название организации'), org?.name),
  half(t('ИНН'), org?.inn),
  half(t('КПП'), org?.kpp),
  half(t('Страна'), countryName(org?.legal_address?.country_code)),
  half(t('Почтовый индекс'), org?.legal_address?.postal_code),
  full(t('Юридический адрес'), formatAddress(org?.legal_address)),
  half(t('Номер телефона'), org?.phone?.number),
  half(t('E-Mail'), org?.email),
]

/** All that the registrar will hold. A sole trader is a person with a taxpayer number. */
export function buildConfirmFields(info: IdentityInfo | undefined, org: OrgInfo | undefined, isPhysical = true) {
  const isSoleTrader = org?.type === 'BUSINESS'
  return isPhysical || isSoleTrader ? personCard(info?.registry_user_info, isSoleTrader) : organisationCard(org)
}
