/** The flat form is what the registrar's specification makes it. */
import { currentLocale, t } from '@/core/text/i18n'
import type { DomainPersonType } from '@/service-definitions/domainPersons'
import { FieldType, type FieldSpecification } from '@/service-definitions/domainRegistrar.v1'
import { ExtraRegistrationField, LegalField, PersonField } from '@/service-definitions/registrantFields'
import { useValidators } from '@/uikit/fields/validators'
import { patternMask } from '@/uikit/fields/mask'
import {
  describeField,
  fieldLooks,
  fieldNotes,
  restrictedTo,
  type DescribedField,
  type FieldLook,
} from '../../persons/fields/personFields'
import { validateDate, validatePassportNumber, validateRuPostalCode } from '../../persons/fields/rules'
import { getPassportMaskForPerson } from '../../persons/passportMasks'
import { DEFAULT_PERSON_FORM, type PersonForm } from '../../persons/personForm'
import { FLAT_ADDRESSES } from './filling'
import { appliesTo } from '../../persons/registrant'

const { validateRequired, validatePhone } = useValidators()
/** Fields that repeat the security contacts. */
const neverShown: string[] = [PersonField.VOICE, PersonField.EMAIL, LegalField.VOICE, LegalField.EMAIL]

/**
 * The result is spread last over the defaults in `flatFieldGroups`, so a key given here replaces
 * the default and an absent one keeps it. Rules are replaced as a whole list, which is why
 * `validateRequired` is repeated. The field's type is tested before its name.
 */
function lookOf({ name, field_type }: FieldSpecification, person: PersonForm, countries: string[]): Partial<FieldLook> {
  if (field_type === FieldType.COUNTRY)
    return {
      ...restrictedTo(countries),
      kind: 'country',
      isShort: true,
      goal: 'domains-edit-register-country-select',
      itemGoal: 'domains-edit-register-country-select-item',
    }
  if (field_type === FieldType.PHONE)
    return {
      kind: 'tel',
      placeholder: '+79999999999',
      rules: [validateRequired, validatePhone],
      note: fieldNotes.PHONE(),
    }
  if (field_type === FieldType.EMAIL) return { kind: 'email', note: fieldNotes.EMAIL() }
  if (field_type === FieldType.DATE)
    return { kind: 'date', mask: fieldLooks.BIRTHDAY().mask, rules: [validateRequired, validateDate] }
  // The empty list takes away the default required rule as well. The `in` test matches the fields
  // for street and house, which are the keys of `FLAT_ADDRESSES`.
  if (name in FLAT_ADDRESSES || name === LegalField.RUSSIAN_TAXPAYER_NUMBER)
    return { rules: [], goal: `domains-edit-register-dadata-select-${name}` }
  if (name === PersonField.RUSSIAN_ID_NUMBER) {
    // Mask and tip depend on the person's other data, so they are worked out anew for each call.
    // Without a tip there is no mask, and the placeholder given here still replaces the
    // registrar's description.
    const { mask, tip } = getPassportMaskForPerson(person)
    return {
      rules: [validateRequired, validatePassportNumber],
      placeholder: tip,
      mask: tip ? patternMask(mask) : undefined,
    }
  }
  // Finds the address that owns this postal code, so that the legal code is judged by the legal
  // country and the postal code by the postal one. Outside RU the default required rule remains.
  const address = Object.values(FLAT_ADDRESSES).find(({ postalCode }) => postalCode === name)
  return address && person.fields[address.country] === 'RU' ? { rules: [validateRequired, validateRuPostalCode] } : {}
}

const isEnglish = () => currentLocale() === 'en'

/** The registrar has Russian words only. */
export function labelOf({ name, label = '' }: FieldSpecification, person = DEFAULT_PERSON_FORM) {
  // A description equal to the field's name counts as no label. In English our label wins if there
  // is one; otherwise the registrar's label stands, and ours is the last resort when that is
  // empty.
  const ours = describeField(person, name).label
  return isEnglish() && ours !== name ? ours : label || ours
}

/** A group is known by what stands in it. */
export function titleOf(fields: { name: string }[], given = '') {
  // The first match wins, so the order matters: a group with both `LOCAL_NAME` and
  // `RUSSIAN_ID_NUMBER` gets the administrator's title, not the passport's.
  const titles: [string, string[]][] = [
    [t('Администратор домена'), [PersonField.LOCAL_NAME, LegalField.LOCAL_ORG]],
    [t('Паспортные данные'), [PersonField.RUSSIAN_ID_NUMBER]],
    [t('Данные о компании'), [LegalField.RUSSIAN_TAXPAYER_NUMBER]],
    [t('Почтовый адрес'), [PersonField.LOCAL_CITY, LegalField.LOCAL_CITY]],
    [t('Контакты'), [PersonField.SECURITY_VOICE, LegalField.SECURITY_VOICE]],
    [t('Сервер в Казахстане'), [ExtraRegistrationField.KAZAKHSTAN_SERVER_CITY]],
  ]
  // Outside English this is false and the registrar's own title is kept; the same happens when no
  // known field stands in the group.
  const ours = isEnglish() && titles.find(([, known]) => fields.some(({ name }) => known.includes(name)))?.[0]
  return ours || given
}

/** The fields to show, under their headings. */
export function flatFieldGroups(
  specification: FieldSpecification[],
  person: PersonForm,
  kind: DomainPersonType,
  countries: string[],
) {
  // A Map keeps the order of insertion, so groups stand in the order of their lightest fields.
  const groups = new Map<string, DescribedField[]>()
  // `toSorted` leaves the caller's specification in its own order.
  for (const field of specification.toSorted((a, b) => (a.weight ?? 0) - (b.weight ?? 0))) {
    const { name, weight = 0, group_title = '' } = field
    // The group is entered before the field may be skipped, so a hidden field still fixes its
    // place. With weights 0 in X, 1 in Y and 2 in X, X comes first although its first field is not
    // shown.
    const fields = groups.get(group_title) ?? []
    groups.set(group_title, fields)
    // A missing weight counts as 0 and hides the field from the form. It may still be sent: the
    // request is built elsewhere from the specification.
    if (weight <= 0 || neverShown.includes(name) || !appliesTo(kind, name)) continue
    fields.push({
      name,
      label: labelOf(field, person),
      isShort: describeField(person, name).isShort,
      placeholder: field.description,
      rules: [validateRequired],
      goal: `domains-edit-register-text-field-${name}`,
      blockGoal: `domains-edit-register-data-${name}`,
      ...lookOf(field, person, countries),
    })
  }
  // Groups whose fields were all hidden are dropped here, so no heading stands over nothing.
  return [...groups]
    .filter(([, fields]) => fields.length)
    .map(([title, fields]) => ({ title: titleOf(fields, title), fields }))
}
