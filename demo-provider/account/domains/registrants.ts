/** The registrar's saved persons, and what it objects to in one. */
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

/** Foreign documents have no series. */
const mayBeEmpty =
  /middleName|idSeries|area|street|building|frame|flat|additionalInfo|expiry|normalized_person-taxpayer|kpp/i

function objectionTo({ name, value }: PersonFieldValue) {
  if (!value.trim()) return mayBeEmpty.test(name) ? undefined : 'Поле обязательно для заполнения'
  if (/(date|birthday)$/i.test(name) && !(/^\d{4}-\d\d-\d\d$/.test(value) && Date.parse(value)))
    return 'Неправильная дата'
  if (/-id(Number|Series)$/.test(name) && /^0000\b/.test(value)) return 'Документ с такой серией не выдавался'
  if (/securityEmail$/.test(name) && !/.@.+\../.test(value)) return 'Некорректный адрес почты'
  if (/securityVoice$/.test(name) && !/^\+\d{10,15}$/.test(value)) return 'Некорректный номер телефона'
}

function refusalOf(field: PersonFieldValue[]) {
  const field_error = field.flatMap((given) => {
    const message = objectionTo(given)
    // What the customer does not type is not for him to read about.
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
