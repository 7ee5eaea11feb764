/** The registrar's saved persons, and what it objects to in one. */
import type { DomainPerson } from '@/service-definitions/domainPersons'
import type {
  PersonFieldValue,
  PersonServiceHttpClient,
  PersonType,
  RegistrarPerson,
} from '@/service-definitions/domainRegistrar.v1'
import { LegalField, PersonField } from '@/service-definitions/registrantFields'
import type { Handlers } from '../../server/implement'
import { nextId, worldState, type World } from '../../server/world'
import { hasPortfolio } from '../hosting'
import { specificationOf } from './registrantFields'

type Values = Record<string, string>

const common = (Field: typeof PersonField | typeof LegalField): Values => ({
  [Field.LOCAL_NAME]: 'Климова Вера Андреевна',
  [Field.INTERNATIONAL_NAME]: 'Klimova Vera Andreevna',
  [Field.COUNTRY]: 'RU',
  [Field.POSTAL_CODE]: '190000',
  [Field.LOCAL_STATE]: 'Санкт-Петербург',
  [Field.INTERNATIONAL_STATE]: 'Sankt-Peterburg',
  [Field.LOCAL_CITY]: 'Санкт-Петербург',
  [Field.INTERNATIONAL_CITY]: 'Sankt-Peterburg',
  [Field.LOCAL_ADDRESS]: 'ул. Почтамтская, д. 9, кв. 4',
  [Field.INTERNATIONAL_ADDRESS]: 'ul. Pochtamtskaya, d. 9, kv. 4',
  [Field.SECURITY_VOICE]: '+79215550110',
  [Field.VOICE]: '+79215550110',
  [Field.SECURITY_EMAIL]: 'vera@mail.example',
  [Field.EMAIL]: 'vera@mail.example',
})
const fromKazakhstan = {
  ...common(PersonField),
  [PersonField.LOCAL_NAME]: 'Ахметова Алия',
  [PersonField.INTERNATIONAL_NAME]: 'Akhmetova Aliia',
  [PersonField.COUNTRY]: 'KZ',
  [PersonField.POSTAL_CODE]: '050000',
  [PersonField.LOCAL_STATE]: 'Алматы',
  [PersonField.INTERNATIONAL_STATE]: 'Almaty',
  [PersonField.LOCAL_CITY]: 'Алматы',
  [PersonField.INTERNATIONAL_CITY]: 'Almaty',
}
const withoutPassport = {
  ...common(PersonField),
  [PersonField.LOCAL_NAME]: 'Орлов Олег Ильич',
  [PersonField.INTERNATIONAL_NAME]: 'Orlov Oleg Ilich',
}
const owner = {
  ...common(PersonField),
  [PersonField.RUSSIAN_BIRTHDAY]: '1988-03-14',
  [PersonField.RUSSIAN_ID_TYPE]: 'Паспорт',
  [PersonField.RUSSIAN_ID_NUMBER]: '4012 345678',
  [PersonField.RUSSIAN_ID_ISSUED_DATE]: '2014-05-20',
  [PersonField.RUSSIAN_ID_ISSUED_BY]: 'ТП № 7 ОУФМС России',
}
const company = {
  [LegalField.LOCAL_ORG]: 'ООО "Ромашка"',
  [LegalField.INTERNATIONAL_ORG]: 'OOO "Romashka"',
  ...common(LegalField),
  [LegalField.RUSSIAN_TAXPAYER_NUMBER]: '7801234564',
  [LegalField.RUSSIAN_KPP_NUMBER]: '780101001',
  [LegalField.RUSSIAN_LEGAL_COUNTRY]: 'RU',
  [LegalField.RUSSIAN_LEGAL_POSTAL_CODE]: '191186',
  [LegalField.RUSSIAN_LEGAL_STATE]: 'Санкт-Петербург',
  [LegalField.RUSSIAN_LEGAL_CITY]: 'Санкт-Петербург',
  [LegalField.RUSSIAN_LEGAL_ADDRESS]: 'Невский пр., д. 1',
}

/** "person" only says whom a request means. */
const toValues = (field: PersonFieldValue[] = []): Values =>
  Object.fromEntries(field.filter(({ name }) => name !== 'person').map(({ name, value }) => [name, value]))
const toFields = (values: Values) => Object.entries(values).map(([name, value]) => ({ name, value }))
const newPerson = (type: PersonType, values: Values): RegistrarPerson => ({
  id: String(nextId()),
  type,
  field: toFields(values),
})

const persons = worldState((world) =>
  hasPortfolio(world) && world.kind !== 'company'
    ? [
        ...[fromKazakhstan, withoutPassport, owner].map((values) => newPerson('PERSON', values)),
        newPerson('LEGAL', company),
      ]
    : [],
)
const findPerson = (world: World, id: string) => persons(world).find((person) => person.id === id)

/** The administrator of a domain that was registered for this person. */
export function administratorFor(world: World, personId: string, fqdn: string): DomainPerson | undefined {
  const person = findPerson(world, personId)
  if (!person) return
  const isInParts = specificationOf(person.type, fqdn).some(({ name }) => name.startsWith('normalized'))
  const values = Object.entries(toValues(person.field)).filter(([name]) => name.startsWith('normalized') === isInParts)
  const find = (member: string) => values.find(([name]) => name.endsWith(`-${member}`))?.[1]
  const read = (member: string) => find(member) ?? ''
  const joined = (parts: string[], separator = ' ') => parts.filter(Boolean).join(separator)

  const address = (kind: 'local' | 'international' | 'legal') => {
    const part = (member: string) => find(kind + member) ?? read(member[0]!.toLowerCase() + member.slice(1))
    const marks = { Street: '', House: 'д. ', Building: 'стр. ', Frame: 'корп. ', Flat: 'кв. ', AdditionalInfo: '' }
    const isLatin = kind === 'international'
    const street = Object.entries(marks).map(([member, mark]) => part(member) && (isLatin ? '' : mark) + part(member))
    return {
      country_code: part('Country'),
      postal_code: part('PostalCode'),
      area: part('State') || joined([part('Region'), part('Area')], ', '),
      locality: part('City'),
      additional_info: part('Address') || joined(street, ', '),
    }
  }
  const phone = { country_code: read('country'), number: read('securityVoice') }
  const common = {
    taxpayer_number: read('taxpayerNumber'),
    security_email: read('securityEmail'),
    emails: [read('email')],
    sms_security_phone: phone,
    phones: [phone],
    post_address: address('local'),
    international_post_address: address('international'),
  }
  if (person.type === 'LEGAL')
    return {
      ...common,
      hash: common.taxpayer_number || personId,
      person_type: 'LEGAL_ENTITY',
      company_name: find('localOrg') ?? read('org'),
      international_company_name: read('internationalOrg'),
      kpp_number: read('kppNumber'),
      legal_address: address('legal'),
    }
  const identifier = joined([read('idSeries'), read('idNumber')])
  const latinNames = ['internationalLastName', 'internationalFirstName', 'internationalMiddleName']
  return {
    ...common,
    hash: identifier.replaceAll(' ', '') || personId,
    person_type: 'PHYSICAL_PERSON',
    full_name: find('localName') ?? joined(['lastName', 'firstName', 'middleName'].map(read)),
    international_name: find('internationalName') ?? joined(latinNames.map(read)),
    birthday: read('birthday'),
    identity_document: {
      type: 'passport',
      identifier,
      issue_date: read('idIssueDate'),
      issued_by: read('idIssuedBy'),
    },
  }
}

/** Foreign documents have no series. */
const mayBeEmpty =
  /middleName|idSeries|area|street|building|frame|flat|additionalInfo|expiry|normalized_person-taxpayer|kpp/i

function objectionTo({ name, value = '' }: PersonFieldValue) {
  if (!value.trim()) return mayBeEmpty.test(name) ? undefined : 'Поле обязательно для заполнения'
  if (/(date|birthday)$/i.test(name) && (!/^\d{4}-\d\d-\d\d$/.test(value) || Number.isNaN(Date.parse(value))))
    return 'Неправильная дата'
  if (/-id(Number|Series)$/.test(name) && /^0000\b/.test(value)) return 'Документ с такой серией не выдавался'
  if (/securityEmail$/.test(name) && !/.@.+\../.test(value)) return 'Некорректный адрес почты'
  if (/securityVoice$/.test(name) && !/^\+\d{10,15}$/.test(value)) return 'Некорректный номер телефона'
}

function refusalOf(field: PersonFieldValue[]) {
  const field_error = field.flatMap((given) => {
    const message = objectionTo(given)
    // The panel fills in these fields by itself: the customer can't mend a fault in them.
    const hidden = /-(international|voice|email)/.test(given.name)
    return message ? { field_name: given.name, message, hidden } : []
  })
  return field_error.length ? { error: { field_error } } : undefined
}

export const registrantHandlers: Handlers<typeof PersonServiceHttpClient.endpoints> = {
  getRequiredFields: ({ type, fqdn }) => ({ field_specification: specificationOf(type, fqdn) }),
  findAll: (_, world) => ({ person: persons(world) }),
  findOne: ({ id }, world, call) => ({ person: findPerson(world, id) ?? call.fail(404) }),
  validate: ({ field }) => refusalOf(field) ?? {},
  create({ type, field }, world) {
    const refusal = refusalOf(field)
    if (refusal) return refusal
    const person = newPerson(type, toValues(field))
    persons(world).push(person)
    return { person }
  },
  update({ id, field }, world, call) {
    const person = findPerson(world, id) ?? call.fail(404)
    const refusal = refusalOf(field)
    if (refusal) return refusal
    person.field = toFields({ ...toValues(person.field), ...toValues(field) })
    return { person }
  },
  delete({ id }, world, call) {
    persons(world).splice(persons(world).indexOf(findPerson(world, id) ?? call.fail(404)), 1)
    return { success: {} }
  },
}
