/** What the administrators of several domains have in common, field by field. */
import { t } from '@/core/text/i18n'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import { findByCode } from '@/uikit/fields/countries'
import { isLegalEntity } from '../../persons/administrators'
import { toShownDate, type DescribedField } from '../../persons/fields/personFields'
import { row, withoutEmpty } from '../../persons/rows/personRows'
import { describeAdministrator } from './fields'
import { hasSeparatePostalAddress, readField } from './record'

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

/** If organisations and individuals are edited together, only the fields of both. */
export function commonGroups(persons: DomainPerson[], isStructured: boolean) {
  const [first = {}] = persons
  const otherKind = persons.find((person) => isLegalEntity(person) !== isLegalEntity(first))
  const comparable = otherKind && describeAdministrator(otherKind, isStructured).flatMap(({ fields }) => fields)
  const repeatsLegalAddress =
    isStructured && persons.every((person) => isLegalEntity(person) && !hasSeparatePostalAddress(person))

  return withoutEmpty(
    describeAdministrator(first, isStructured)
      .filter(({ name }) => name !== 'post_address' || !repeatsLegalAddress)
      .map(({ title, fields }) => ({
        title,
        rows: fields
          .filter((field) => !comparable || comparable.some((other) => other.name === field.name))
          .map((field) => row(field.label, commonValue(persons, field))),
      })),
  )
}
