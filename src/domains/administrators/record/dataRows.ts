/** An administrator's data to read: before a statement is made, for an expired domain, above his contacts. */
import { t } from '@/core/text/i18n'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import { findByCode } from '@/uikit/fields/countries'
import { toShownDate, type DescribedField } from '../../persons/fields/personFields'
import { describeAdministrator } from './fields'
import { hasSeparatePostalAddress, isOrganisation, readField } from './record'

export interface DataGroup {
  title: string
  rows: { label: string; value: string }[]
}

export const differentData = () => t('У выбранных доменов разные данные')

function shownValue(person: DomainPerson, { name, kind, options }: DescribedField) {
  const value = readField(person, name).trim()
  if (kind === 'date') return toShownDate(value)
  if (kind === 'country') return findByCode(value)?.name ?? t('Россия')
  return options ? (options.find((option) => option.value === value)?.title ?? '') : value
}

/** Letter case makes no difference. */
function commonValue(persons: DomainPerson[], field: DescribedField) {
  const values = persons.map((person) => shownValue(person, field))
  return new Set(values.map((value) => value.toLowerCase())).size > 1 ? differentData() : values.at(-1)!
}

function contactRows({ phones = [], emails = [] }: DomainPerson, isStructured: boolean) {
  const emailLabel = (index: number) => (index ? t('Дополнительный email') : t('Основной email'))
  const addresses = emails.map((email) => email.trim()).filter(Boolean)
  return [
    ...phones.map(({ number = '' }) => ({ label: t('Телефон для связи'), value: number.trim() })),
    ...(isStructured
      ? addresses.map((value, index) => ({ label: emailLabel(index), value }))
      : [{ label: t('Emails'), value: addresses.join('\n') }]),
  ]
}

/** What several persons have in common, or all of one. Of organisations and individuals together, what both kinds have. */
export function dataGroups(persons: DomainPerson[], isStructured: boolean, hasContactLists: boolean): DataGroup[] {
  const [first = {}] = persons
  const groups = describeAdministrator(first, isStructured)
  const otherKind = persons.find((person) => isOrganisation(person) !== isOrganisation(first))
  const comparable = otherKind && describeAdministrator(otherKind, isStructured).flatMap(({ fields }) => fields)
  const repeatsLegalAddress =
    isStructured && persons.every((person) => isOrganisation(person) && !hasSeparatePostalAddress(person))

  return groups
    .filter(({ name }) => name !== 'post_address' || !repeatsLegalAddress)
    .map(({ name, title, fields }) => {
      const rows = fields
        .filter((field) => !comparable || comparable.some((other) => other.name === field.name))
        .map((field) => ({ label: field.label, value: commonValue(persons, field) }))
      if (name === 'contacts' && hasContactLists) rows.push(...contactRows(first, isStructured))
      return { title, rows: rows.filter(({ value }) => value) }
    })
    .filter(({ rows }) => rows.length)
}
