/** The registrar's saved persons, and the fields that it asks of a new one. */
import type {
  FieldSpecification,
  FieldType,
  PersonFieldValue,
  PersonServiceHttpClient,
  PersonType,
  RegistrarPerson,
} from '@/service-definitions/domainRegistrar.v1'
import { LegalField, PersonField } from '@/service-definitions/registrantFields'
import type { Handlers } from '../../server/implement'
import { nextId, worldState, type World } from '../../server/world'
import { hasPortfolio } from '../hosting'

/** Name, label, the value of the account's own person, type. */
type Row = [name: string, label: string, value: string, type?: FieldType]

const common = (Field: typeof PersonField | typeof LegalField): Row[] => [
  [Field.LOCAL_NAME, 'ФИО', 'Климова Вера Андреевна'],
  [Field.INTERNATIONAL_NAME, 'ФИО латиницей', 'Klimova Vera Andreevna'],
  [Field.COUNTRY, 'Страна', 'RU', 'COUNTRY'],
  [Field.POSTAL_CODE, 'Индекс', '190000'],
  [Field.LOCAL_STATE, 'Регион', 'Санкт-Петербург'],
  [Field.INTERNATIONAL_STATE, 'Регион латиницей', 'Sankt-Peterburg'],
  [Field.LOCAL_CITY, 'Город', 'Санкт-Петербург'],
  [Field.INTERNATIONAL_CITY, 'Город латиницей', 'Sankt-Peterburg'],
  [Field.LOCAL_ADDRESS, 'Адрес', 'ул. Почтамтская, д. 9, кв. 4'],
  [Field.INTERNATIONAL_ADDRESS, 'Адрес латиницей', 'ul. Pochtamtskaya, d. 9, kv. 4'],
  [Field.SECURITY_VOICE, 'Телефон', '+79215550110', 'PHONE'],
  [Field.SECURITY_EMAIL, 'E-mail', 'vera@mail.example', 'EMAIL'],
]
const rows: Record<PersonType, Row[]> = {
  PERSON: [
    ...common(PersonField),
    [PersonField.RUSSIAN_BIRTHDAY, 'Дата рождения', '1988-03-14', 'DATE'],
    [PersonField.RUSSIAN_ID_NUMBER, 'Серия и номер паспорта', '4012 345678'],
    [PersonField.RUSSIAN_ID_ISSUED_DATE, 'Дата выдачи', '2014-05-20', 'DATE'],
    [PersonField.RUSSIAN_ID_ISSUED_BY, 'Кем выдан', 'ТП № 7 ОУФМС России'],
  ],
  LEGAL: [
    [LegalField.LOCAL_ORG, 'Организация', 'ООО "Ромашка"'],
    [LegalField.INTERNATIONAL_ORG, 'Организация латиницей', 'OOO "Romashka"'],
    ...common(LegalField),
    [LegalField.RUSSIAN_TAXPAYER_NUMBER, 'ИНН', '7801234564'],
    [LegalField.RUSSIAN_KPP_NUMBER, 'КПП', '780101001'],
    [LegalField.RUSSIAN_LEGAL_COUNTRY, 'Страна регистрации', 'RU', 'COUNTRY'],
    [LegalField.RUSSIAN_LEGAL_POSTAL_CODE, 'Индекс юридического адреса', '191186'],
    [LegalField.RUSSIAN_LEGAL_STATE, 'Регион юридического адреса', 'Санкт-Петербург'],
    [LegalField.RUSSIAN_LEGAL_CITY, 'Город юридического адреса', 'Санкт-Петербург'],
    [LegalField.RUSSIAN_LEGAL_ADDRESS, 'Юридический адрес', 'Невский пр., д. 1'],
  ],
}

const specificationOf = (type: PersonType): FieldSpecification[] =>
  rows[type].map(([name, label, , field_type = 'STRING'], index) => ({
    name,
    label,
    field_type,
    weight: index + 1,
    confirmation_weight: index + 1,
  }))

const persons = worldState<RegistrarPerson[]>((world) =>
  (hasPortfolio(world) ? (['PERSON', 'LEGAL'] as const) : []).map((type) => ({
    id: String(nextId()),
    type,
    field: rows[type].map(([name, , value]) => ({ name, value })),
  })),
)
const findPerson = (world: World, id: string) => persons(world).find((person) => person.id === id)

function refusalOf(type: PersonType, field: PersonFieldValue[]) {
  const field_error = rows[type]
    .filter(([name]) => !field.find((given) => given.name === name)?.value.trim())
    .map(([field_name]) => ({ field_name, message: 'Поле обязательно для заполнения' }))
  return field_error.length ? { error: { field_error } } : undefined
}

export const registrantHandlers: Handlers<typeof PersonServiceHttpClient.endpoints> = {
  getRequiredFields: ({ type }) => ({ field_specification: specificationOf(type) }),
  findAll: (_, world) => ({ person: persons(world) }),
  findOne: ({ id }, world, call) => ({ person: findPerson(world, id) ?? call.fail(404) }),
  validate: ({ type, field }) => refusalOf(type, field) ?? {},
  create({ type, field }, world) {
    const refusal = refusalOf(type, field)
    if (refusal) return refusal
    const person = { id: String(nextId()), type, field }
    persons(world).push(person)
    return { person }
  },
  update({ id, field }, world, call) {
    const person = findPerson(world, id) ?? call.fail(404)
    return refusalOf(person.type, field) ?? { person: Object.assign(person, { field }) }
  },
  delete({ id }, world, call) {
    persons(world).splice(persons(world).indexOf(findPerson(world, id) ?? call.fail(404)), 1)
    return { success: {} }
  },
}
