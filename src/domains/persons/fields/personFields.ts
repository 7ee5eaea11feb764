/**
 * A person's fields, described once. A form is a list of the registrar's field names:
 *
 *     <PersonFieldList :form="form" :fields="names.map((name) => describeField(person, name))"
 *       :values="person.fields" @change="(name, value) => setPersonField(person, name, value)" />
 *
 * Where a form or the registrar's specification knows better, it says so: `{ ...describeField(person, name), label }`.
 * A record of another shape takes the same looks under its own names: `{ name: 'city', ...fieldLooks.LOCAL_CITY() }`.
 */
import type { MaskitoOptions } from '@maskito/core'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import {
  ExtraRegistrationField,
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import { DocumentType } from '@/service-definitions/vinta.v1'
import type { Rule } from '@/uikit/fields/formField'
import { dateMask, patternMask } from '@/uikit/fields/mask'
import { readLine, readPhone } from '@/uikit/fields/typed'
import type { Form } from '@/uikit/fields/useForm'
import { useValidators } from '@/uikit/fields/validators'
import { toLatinLetters } from '@/uikit/text/transliterate'
import { getPassportMaskForPerson } from '../passportMasks'
import { DEFAULT_PERSON_FORM, type PersonForm } from '../personForm'
import * as rules from './rules'

export interface FieldLook {
  label: string
  rules: Rule[]
  /** A text unless told otherwise. A date is typed as dd.MM.yyyy, and one stored as yyyy-MM-dd is shown so. */
  kind?: 'country' | 'date' | 'tel' | 'email'
  /** Of a country field: the codes on offer, where not all are. */
  countries?: string[]
  /** Makes it a choice among these. */
  options?: { value: string; title: string }[]
  mask?: MaskitoOptions
  placeholder?: string
  /** "none" keeps the browser's own data out, which "off" doesn't. */
  autocomplete?: 'none'
  /** Shares its line with a neighbour where there is room. */
  isShort?: boolean
  /** Stands under the input, until a message takes its place. */
  note?: string
  /** Names the input for the click statistics; `itemGoal` its options, `blockGoal` what stands around it. */
  goal?: string
  itemGoal?: string
  blockGoal?: string
}
export interface DescribedField extends FieldLook {
  /** The key of its value, its name in the form, and the id of its input. */
  name: string
}

/** What the sub-forms take. `names` says what each of their members is called in the form and in `values`. */
export interface SubFormProps<Member extends string> {
  form: Form
  names: Record<Member, string>
  values: Partial<Record<string, string>>
  disabled?: boolean
}

export const toShownDate = (value = '') => (/^\d{4}-\d\d-\d\d$/.test(value) && formatDate(value, 'dd.MM.yyyy')) || value
/** What is not a whole day of the calendar stays as typed. */
export function toStoredDate(typed: string) {
  const stored = typed.split('.').toReversed().join('-')
  return /^\d{4}-/.test(stored) && toShownDate(stored) === typed ? stored : typed
}

const { validateRequired } = useValidators()
const text = (label: string, ...more: Rule[]): FieldLook => ({
  label,
  rules: [validateRequired, rules.validateLength, ...more],
})
const short = (label: string, rule: Rule, more?: Partial<FieldLook>): FieldLook => ({
  ...text(label, rule),
  isShort: true,
  ...more,
})
const date = (label: string) =>
  short(label, rules.validateDate, { kind: 'date', mask: dateMask, placeholder: t('ДД.ММ.ГГГГ') })
/** May stay empty. */
const optional = (label: string, ...more: ((value: string) => string | boolean)[]): FieldLook => ({
  label,
  rules: more.map(rules.unlessEmpty),
  isShort: true,
})
const required = (label: string, ...more: Rule[]): FieldLook => ({
  label,
  rules: [validateRequired, ...more],
  isShort: true,
})

export const fieldNotes = {
  PHONE: () => t('Для управления доменом через SMS (например, для передачи)'),
  EMAIL: () => t('Для управления доменом через email (например, для передачи)'),
}

/** A country field of a zone that takes registrants from these countries only; from all when none are named. */
export const restrictedTo = (countries: string[] | undefined): Partial<FieldLook> =>
  countries?.length ? { countries, note: t('Для регистрации в данной зоне действуют региональные ограничения') } : {}

export const identityDocumentKinds = () => [
  { value: DocumentType.RF_PASSPORT, title: t('Паспорт РФ') },
  { value: DocumentType.FRGN_PASS, title: t('Заграничный паспорт') },
  { value: DocumentType.MLTR_ID, title: t('Военный билет') },
  { value: DocumentType.FID_DOC, title: t('Документ иностранного гражданина') },
]
const documentPatterns: Partial<Record<string, string>> = { RF_PASSPORT: '0000 000000', FRGN_PASS: '00 0000000' }

/** The fields of a normalized document that follow its kind. The number includes the series. */
export const documentLooks = {
  ID_NUMBER(kind: string): FieldLook {
    const pattern = documentPatterns[kind]
    return {
      ...required(t('Серия и номер документа'), (value: string) => rules.validateIdDocumentNumber(kind, value)),
      ...(pattern && { mask: patternMask(pattern), placeholder: pattern }),
    }
  },
  ID_ISSUED_BY: (kind: string) => text(t('Кем выдан'), (value: string) => rules.validateIdDocumentText(kind, value)),
}

function documentNumber(_country: string, person: PersonForm): FieldLook {
  const label = t('Серия и номер документа')
  const documentType = (form: PersonForm) => form.fields[PersonField.RUSSIAN_ID_TYPE]?.trim().toLowerCase()
  // Only a passport has a known shape.
  if (documentType(person) !== documentType(DEFAULT_PERSON_FORM)) return short(label, rules.validateLettersAndDigits)
  const { mask, tip } = getPassportMaskForPerson(person)
  return short(label, rules.validatePassportNumber, { mask: patternMask(mask), placeholder: tip })
}

/** A person's taxpayer number: an organisation's is shorter. */
export const personalTaxpayerNumber = (country: string): FieldLook => ({
  ...required(t('ИНН'), rules.validatePersonTaxpayerNumber(country)),
  mask: country === 'RU' ? patternMask('000000000000') : undefined,
})

/** They follow the Russian fields. The browser would put the same Russian text into both. */
const latin = { autocomplete: 'none' } as const

/** By the member's name: what is called alike in several field sets is one field. */
export const fieldLooks = {
  LOCAL_NAME: () => text(t('ФИО'), rules.validateLetters),
  INTERNATIONAL_NAME: () => text(t('ФИО латиницей'), rules.validateLatinLetters),
  RUSSIAN_BIRTHDAY: () => date(t('Дата рождения')),

  LOCAL_ORG: () => text(t('Название организации')),
  INTERNATIONAL_ORG: () => text(t('Название организации латиницей'), rules.validateLatinLine),
  RUSSIAN_TAXPAYER_NUMBER: (country: string) =>
    short(t('ИНН'), rules.validateCompanyTaxpayerNumber(country), {
      mask: country === 'RU' ? patternMask('0000000000') : undefined,
    }),

  RUSSIAN_KPP_NUMBER: () => required(t('КПП')),
  RUSSIAN_LEGAL_ADDRESS: () => text(t('Юридический адрес')),
  RUSSIAN_LEGAL_COUNTRY: () => ({
    label: t('Страна регистрации'),
    rules: [validateRequired],
    kind: 'country',
    isShort: true,
  }),
  RUSSIAN_LEGAL_POSTAL_CODE: () => required(t('Почтовый индекс')),
  RUSSIAN_LEGAL_STATE: () => required(t('Регион')),
  RUSSIAN_LEGAL_CITY: () => required(t('Город')),

  COUNTRY: () => ({ label: t('Страна'), rules: [validateRequired], kind: 'country', isShort: true }),
  POSTAL_CODE: (country: string) =>
    short(t('Почтовый индекс'), country === 'RU' ? rules.validateRuPostalCode : rules.validateLatinLettersAndDigits),
  LOCAL_STATE: () => ({ ...text(t('Область / край / штат')), isShort: true }),
  INTERNATIONAL_STATE: () => short(t('Область / край / штат латиницей'), rules.validateLatinLine, latin),
  LOCAL_CITY: () => short(t('Город'), rules.validateLettersAndDigits),
  INTERNATIONAL_CITY: () => short(t('Город латиницей'), rules.validateLatinLettersAndDigits, latin),
  LOCAL_ADDRESS: () => text(t('Улица, дом, квартира')),
  INTERNATIONAL_ADDRESS: () => ({ ...text(t('Адрес латиницей'), rules.validateLatinLine), ...latin }),

  RUSSIAN_ID_TYPE: () => short(t('Тип документа'), rules.validateLetters),
  RUSSIAN_ID_NUMBER: documentNumber,
  RUSSIAN_ID_ISSUED_DATE: () => date(t('Дата выдачи')),
  RUSSIAN_ID_ISSUED_BY: () => text(t('Кем выдан')),

  LAST_NAME: () => required(t('Фамилия'), rules.validateLetters),
  FIRST_NAME: () => required(t('Имя{#person}'), rules.validateLetters),
  MIDDLE_NAME: () => optional(t('Отчество'), rules.validateLetters),
  BIRTHDAY: () => date(t('Дата рождения')),
  ID_TYPE: () => ({ ...required(t('Тип документа')), options: identityDocumentKinds() }),
  ID_ISSUED_DATE: () => date(t('Дата выдачи')),
  ID_EXPIRY_DATE: () => ({ ...date(t('Действителен до')), rules: [rules.unlessEmpty(rules.validateDate)] }),
  ORG: (country: string) => text(t('Название организации'), rules.validateCompanyName(country)),
  KPP_NUMBER: (country: string) => ({
    label: t('КПП'),
    rules: [rules.validateKpp(country)],
    mask: country === 'RU' ? patternMask('000000000') : undefined,
    isShort: true,
  }),
  REGION: () => required(t('Регион')),
  AREA: () => optional(t('Район')),
  CITY: () => required(t('Город')),
  STREET: () => optional(t('Улица')),
  HOUSE: () => required(t('Дом')),
  BUILDING: () => optional(t('Строение')),
  FRAME: () => optional(t('Корпус')),
  FLAT: () => optional(t('Квартира / офис')),
  ADDITIONAL_INFO: () => optional(t('Дополнительная информация')),

  KAZAKHSTAN_SERVER_REGION: () => text(t('Регион сервера')),
  KAZAKHSTAN_SERVER_CITY: () => text(t('Город сервера')),
  KAZAKHSTAN_SERVER_ADDRESS: () => text(t('Адрес сервера')),
  DOMAIN_PURPOSE: () => text(t('Назначение домена')),

  SECURITY_EMAIL: () => short(t('E-mail'), rules.validateEmail, { kind: 'email', placeholder: 'mail@example.com' }),
  SECURITY_VOICE: () => short(t('Телефон'), rules.validatePhoneNumber, { kind: 'tel', placeholder: '+79999999999' }),
} satisfies Record<string, (country: string, person: PersonForm) => FieldLook>

type FieldSet = Partial<Record<string, string>>
const fieldSets: FieldSet[] = [
  PersonField,
  LegalField,
  NormalizedPersonField,
  NormalizedOrgField,
  ExtraRegistrationField,
]
/** By the registrar's name of a field. */
const places = new Map(fieldSets.flatMap((set) => Object.entries(set).map(([member, name]) => [name, { set, member }])))
const placeOf = (name: string): { set: FieldSet; member: string } => places.get(name) ?? { set: {}, member: name }

/** What is sent of a typed text. */
export const readPersonField = (name: string, typed?: string) =>
  placeOf(name).member.endsWith('VOICE') ? readPhone(typed) : readLine(typed)

/** Masks and rules follow the person's country. A field without a look of its own is a required text. */
export function describeField(person: PersonForm, name: string): DescribedField {
  const { set, member } = placeOf(name)
  const looks: Partial<Record<string, (country: string, person: PersonForm) => FieldLook>> = fieldLooks
  const country = person.fields[set.COUNTRY ?? ''] ?? ''
  return { name, ...(looks[member]?.(country, person) ?? { label: name, rules: [validateRequired] }) }
}

/** The registries take no other quotes in a company's name. */
export const toStraightQuotes = (name: string) => name.replace(/[«»]/g, '"')

export const toLatinText = (value: string) => toLatinLetters(readLine(value)).replace(/[^ -~]/g, '')

/** How many words of two lists, or letters of two texts, are the same at the start, and at the end of the rest. */
export function commonEnds<Line extends string | string[]>(one: Line, other: Line) {
  const shorter = Math.min(one.length, other.length)
  let start = 0
  while (start < shorter && one[start] === other[start]) start++
  let end = 0
  while (end < shorter - start && one.at(-1 - end) === other.at(-1 - end)) end++
  return { start, end }
}

/**
 * What a text in Latin letters becomes when the one that it stands for changes. Words that stay keep their spelling, which was
 * perhaps put right by hand. `isOwn`: the customer has typed it, so it stays where its words can't be told apart.
 */
export function latinAfter(before: string, latin: string, now: string, isOwn = false) {
  const words = (text: string) => readLine(text).split(' ')
  const [old, own, next] = [words(before), words(latin), words(now)]
  const { start, end } = commonEnds(old, next)
  const between = (all: string[]) => all.slice(start, all.length - end).join(' ')
  // "Abay ave." has another order.
  const isAlike = latin && own.length === old.length && between(own) === toLatinText(between(old))
  if (!isAlike) return isOwn ? latin : toLatinText(now)
  return [...own.slice(0, start), toLatinText(between(next)), ...own.slice(own.length - end)].filter(Boolean).join(' ')
}

export function latinTwinOf(name: string) {
  const { set, member } = placeOf(name)
  return set[`INTERNATIONAL_${member.replace(/^LOCAL_/, '')}`]
}

/**
 * The words by which a name is recognised. Of an organisation only what stands in quotes: "ООО" tells none from another.
 * "Қайрат" is often typed as "Кайрат".
 */
export const nameWords = (name = ''): string[] =>
  toLatinLetters(/["«](.+)["»]/.exec(name)?.[1] ?? name)
    .toLowerCase()
    .match(/[\p{L}\d-]+/gu) ?? []

/** Whether another text was typed, and not the old one corrected: no word begins like one of the old. */
function isReplaced(before: string, now: string) {
  const oldWords = nameWords(before)
  const isLeft = (word: string) =>
    oldWords.some((old) => old.startsWith(word.slice(0, 3)) || word.startsWith(old.slice(0, 3)))
  return oldWords.length > 0 && !nameWords(now).some(isLeft)
}

/** Also writes what follows a field: its twin in Latin letters, or the plain contact behind the security one. */
export function setPersonField(person: PersonForm, name: string, value: string) {
  const { fields } = person
  const { set, member } = placeOf(name)
  const latinTwin = latinTwinOf(name)
  const ownLatin = (person.ownLatin ?? []).filter(
    (own) => own !== name && !(own === latinTwin && isReplaced(fields[name] ?? '', value)),
  )
  if (latinTwin)
    fields[latinTwin] = latinAfter(fields[name] ?? '', fields[latinTwin] ?? '', value, ownLatin.includes(latinTwin))
  fields[name] = value
  person.ownLatin = member.startsWith('INTERNATIONAL_') && value.trim() ? [...ownLatin, name] : ownLatin
  const plainContact = member.startsWith('SECURITY_') && set[member.replace('SECURITY_', '')]
  if (plainContact) fields[plainContact] = value
}

/** For a field that has no input of its own: those that it is written from, the nearest first. */
export function sourcesOf(name: string): string[] {
  const { set, member } = placeOf(name)
  const local = member.replace('INTERNATIONAL_', '')
  const members = [
    local,
    `LOCAL_${local}`,
    `SECURITY_${local}`,
    `LEGAL_${local}`,
    local === 'ID_SERIES' ? 'ID_NUMBER' : '',
  ]
  return members.flatMap((source) => set[source] ?? []).filter((source) => source !== name)
}
