/** A registrant or an administrator in words, whichever record he is kept in. */
import { t } from '@/core/text/i18n'
import { toShownDate } from '../fields/personFields'

export type Row = [label: string, value: string]
export interface RowGroup {
  title?: string
  rows: Row[]
}
type Texts<Name extends string> = Partial<Record<Name, string>>

export const row = (label: string, value = ''): Row => [label, value]
export const rowIfSet = (label: string, value = ''): Row[] => (value ? [[label, value]] : [])
export const joined = (parts: (string | undefined)[], separator = ' ') => parts.filter(Boolean).join(separator)

export const withoutEmpty = (groups: RowGroup[]) =>
  groups.map((group) => ({ ...group, rows: group.rows.filter(([, value]) => value) })).filter(({ rows }) => rows.length)

export const addressRows = (address: Texts<'country' | 'region' | 'city' | 'postalCode' | 'streetLine'>) => [
  row(t('Страна'), address.country),
  ...rowIfSet(t('Регион'), address.region),
  row(t('Город'), address.city),
  row(t('Почтовый индекс'), address.postalCode),
  ...rowIfSet(t('Адрес'), address.streetLine),
]

/** Dates as they are stored. */
export const individualGroups = (
  person: Texts<'name' | 'birthday' | 'taxpayerNumber'>,
  document: Texts<'kind' | 'number' | 'issueDate' | 'issueId' | 'expiryDate' | 'issuedBy'>,
  address: Row[],
): RowGroup[] => [
  { rows: [row(t('ФИО'), person.name)] },
  {
    title: t('Документ'),
    rows: [
      row(t('Тип документа'), document.kind),
      row(t('Серия и номер документа'), document.number),
      row(t('Дата выдачи документа'), toShownDate(document.issueDate)),
      ...rowIfSet(t('Код подразделения'), document.issueId),
      ...rowIfSet(t('Дата окончания действия'), toShownDate(document.expiryDate)),
      ...rowIfSet(t('Кем выдан'), document.issuedBy),
      row(t('Дата рождения'), toShownDate(person.birthday)),
      ...rowIfSet(t('ИНН'), person.taxpayerNumber),
    ],
  },
  { title: t('Адрес'), rows: address },
]

/** `postAddress`: only one that differs from the legal address. */
export const organisationGroups = (
  company: Texts<'name' | 'personName' | 'taxpayerNumber' | 'kpp'>,
  legalAddress: Row[],
  postAddress?: Row[],
): RowGroup[] => [
  {
    rows: [
      row(t('Название организации'), company.name),
      ...rowIfSet(t('ФИО'), company.personName),
      row(t('ИНН'), company.taxpayerNumber),
      row(t('КПП'), company.kpp),
    ],
  },
  { title: t('Юридический адрес'), rows: legalAddress },
  ...(postAddress ? [{ title: t('Почтовый адрес'), rows: postAddress }] : []),
]
