import { describe, expect, it } from 'vitest'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import { validateDay } from '../paperless/statement'
import { commonGroups } from './commonRows'
import { checkGroups, dataGroups } from './dataRows'
import { describeAdministrator } from './fields'
import { buildOlderChangeOrderPayload } from './olderPayloads'
import { readOlderProblems, readStructuredProblems } from './problems'
import { completeLatin, followLegalAddress, structuredCopy, writeOlderField } from './record'

const company: DomainPerson = { person_type: 'LEGAL_ENTITY' }
const from = (country_code: string, person: DomainPerson = {}) => ({ ...person, post_address: { country_code } })

describe('the older record', () => {
  it.each<[string, string, string | true, DomainPerson?]>([
    ['full_name', 'И Иван Иванович', true],
    ['full_name', 'Иванов И Иванович', 'не менее двух слов'],
    ['full_name', 'Әбенов Қайрат', true, from('KZ')],
    ['identity_document.identifier', 'FA 1234567', true],
    ['identity_document.identifier', '4012345678', 'Укажите в формате 1111 111111'],
    ['identity_document.identifier', '123456789012345', 'Укажите в формате A 1111111', from('KZ')],
    ['identity_document.identifier', 'A\\1', 'запрещено', from('DE')],
    ['identity_document.issued_by', 'Police of Berlin', 'русские буквы'],
    ['identity_document.issued_by', 'Police of Berlin', true, from('DE')],
    ['birthday', '31.02.1990', 'Неправильная дата'],
    ['taxpayer_number', '', true],
    ['taxpayer_number', '7801234564', '12 цифр'],
    ['taxpayer_number', '', 'ИНН для юр. лица обязателен', company],
    ['taxpayer_number', '7801234565', 'Контрольная сумма', company],
    ['taxpayer_number', '1234567', true, from('KZ', company)],
    ['taxpayer_number', 'DE123456789', true, from('DE', company)],
    ['kpp_number', '', 'не должна быть менее 9', company],
    ['company_name', 'Blumen & Söhne GmbH', true, from('DE', company)],
    ['company_name', 'ООО «Ромашка»', '& "; В качестве кавычек', company],
  ])('%s: "%s"', (name, value, expected, person = {}) => {
    const fields = describeAdministrator(person, false).flatMap(({ fields }) => fields)
    const verdicts = fields.find((field) => field.name === name)!.rules.map((rule) => rule(value as never))
    const verdict = verdicts.find((result) => result !== true) ?? true
    expect(verdict).toEqual(expected === true ? true : expect.stringContaining(expected))
  })

  it('keeps the Latin twins in step, and orders with one text each for name and document', () => {
    const person: DomainPerson = {}
    writeOlderField(person, 'full_name', 'иванов иван иванович')
    writeOlderField(person, 'birthday', '01.02.1990')
    writeOlderField(person, 'post_address.locality', 'Омск')
    writeOlderField(person, 'post_address.country_code', 'KZ')
    writeOlderField(person, 'identity_document.issued_by', 'МВД')
    expect(buildOlderChangeOrderPayload({ fqdn: '', person }, ['a.ru']).physical_person).toMatchObject({
      full_name: 'иванов иван иванович',
      international_full_name: 'Ivan I Ivanov',
      birthday: '1990-02-01',
      resident_country_code: 'KZ',
      identity_document: { type: 'passport', additional_info: 'МВД' },
      contacts: {
        post_address: { country_name: 'Казахстан' },
        international_post_address: { country_code: 'KZ', locality: 'Omsk' },
      },
    })
  })

  it('orders an organisation under its own names, with both addresses', () => {
    const person: DomainPerson = { ...company, kpp_number: '780101001', legal_address: { locality: 'Омск' } }
    writeOlderField(person, 'company_name', 'ООО "Ромашка"')
    writeOlderField(person, 'post_address.locality', 'Тверь')
    expect(buildOlderChangeOrderPayload({ fqdn: '', person }, ['a.ru']).legal_entity).toMatchObject({
      full_name: 'ООО "Ромашка"',
      international_full_name: 'OOO "Romashka"',
      kpp_number: '780101001',
      legal_address: { country_code: 'RU', locality: 'Омск' },
      contacts: { post_address: { locality: 'Тверь' }, international_post_address: { locality: 'Tver' } },
    })
  })

  it('tells problems up to the first field', () => {
    const { fields, toasts } = readOlderProblems({ other: 1, person_contact: 1, kpp_number: 1, stop_list: 1 })
    expect([...fields]).toEqual([['kpp_number', 'Введите kpp']])
    expect(toasts.map(({ type }) => type)).toEqual(['warning'])
  })
})

describe('the structured record', () => {
  it('opens as the registrar has read it, while that waits to be confirmed', () => {
    const normalize_order = { parsed_data: { full_name: { last_name: 'Ли' }, birthday: '1990-02-01' } }
    const copy = structuredCopy({ id: 3, full_name: 'Ли Ян', is_normalized: 0, normalize_order })
    expect(copy).toMatchObject({ id: 3, last_name: 'Ли', first_name: '', birthday: '1990-02-01', is_normalized: 1 })
    expect(copy.full_name).toBeUndefined()
    expect(structuredCopy({ last_name: 'Ким', is_normalized: 1, normalize_order }).last_name).toBe('Ким')
  })

  it('opens an older record in its parts', () => {
    const copy = structuredCopy({
      full_name: 'Климова Юлия Андреевна',
      international_name: 'Klimova Yuliya Andreevna',
      identity_document: { identifier: '4012 345678' },
      post_address: { locality: 'Омск', area: 'Омская обл', additional_info: 'ул Мира, д. 9, кв. 4' },
      international_post_address: { locality: 'Omsk', additional_info: 'ul Mira, 9, 4' },
    })
    expect(copy).toMatchObject({
      last_name: 'Климова',
      international_first_name: 'Yuliya',
      international_middle_name: 'Andreevna',
      international_post_address: { city: 'Omsk', street: 'ul Mira', house: '9', flat: '4' },
      identity_document: { series: '4012', number: '345678' },
      post_address: { region: 'Омская обл', city: 'Омск', street: 'ул Мира', house: '9', flat: '4' },
    })
  })

  it('gets the Latin texts that it lacks, and keeps those that it has', () => {
    const post_address = { city: 'Омск' }
    const person: DomainPerson = { last_name: 'Ким', first_name: 'Юлия', international_last_name: 'Kim', post_address }
    completeLatin(person)
    expect(person).toMatchObject({ international_last_name: 'Kim', international_post_address: { city: 'Omsk' } })
    expect(person.international_first_name).toBeUndefined()
  })

  it("takes an organisation's postal address and the phones' country from the legal address", () => {
    const person: DomainPerson = {
      legal_address: { country_code: 'KZ', city: 'Алматы', street: 'пр. Абая' },
      post_address: { street: 'пр. Абая' },
      international_post_address: { street: 'Abay ave.' },
      phones: [{ number: '+7 7' }],
    }
    followLegalAddress(person)
    expect(person).toMatchObject({
      post_address: { country_code: 'KZ', city: 'Алматы' },
      international_post_address: { country_code: 'KZ', city: 'Almaty', street: 'Abay ave.' },
      phones: [{ country_code: 'KZ', number: '+77' }],
    })
  })

  it('finds the input of each refused path', () => {
    const { fields, toasts } = readStructuredProblems({
      identity_document: { number: [{ code: 1 }] },
      international_name: { international_last_name: { text: '' } },
      international_post_address: { city: [] },
      phones: { 0: { number: 'bad' } },
      domain: { stop_list: true },
    })
    expect([...fields.keys()]).toEqual(['identity_document.series', 'last_name', 'post_address.city', 'phones'])
    expect(toasts).toHaveLength(1)
  })

  it('reads as name, document and address; a postal address only where it differs', () => {
    const person = { last_name: 'Ли', first_name: 'Ян', post_address: { house: '5' }, emails: ['', 'li@mail.example'] }
    const rows = Object.fromEntries(dataGroups(person, true).flatMap(({ rows }) => rows))
    expect(rows).toMatchObject({ ФИО: 'Ли Ян', Страна: 'Россия', Адрес: 'д. 5', 'Основной email': 'li@mail.example' })
    expect(rows).not.toHaveProperty('Код подразделения')

    const titles = (flat: string) =>
      checkGroups({ ...company, legal_address: { flat: '1' }, post_address: { flat } }, true).map(({ title }) => title)
    expect(titles('1')).toEqual([undefined, 'Юридический адрес', 'Контакты'])
    expect(titles('2')).toContain('Почтовый адрес')
  })

  it('shows what several administrators share', () => {
    const rows = (...persons: DomainPerson[]) =>
      Object.fromEntries(commonGroups(persons, true).flatMap(({ rows }) => rows))
    const one = { last_name: 'Ли', post_address: { city: 'ОМСК', house: '1' } }
    const other = { last_name: 'Ли', post_address: { city: 'Омск', house: '2' } }
    expect(rows(one, other)).toMatchObject({ Фамилия: 'Ли', Город: 'Омск', Дом: 'У выбранных доменов разные данные' })
    expect(rows(one, { ...other, ...company })).not.toHaveProperty('Фамилия')
    expect(rows({ ...one, taxpayer_number: '500100732259' })).toHaveProperty('ИНН')
  })
})

it.each([
  ['1900-01-01', true],
  ['1899-12-31', false],
  ['06.12.1986', false],
  ['2023-02-30', false],
  ['2999-01-01', false],
  ['', false],
])('the day of a statement: "%s"', (text, isSound) => expect(validateDay(text) === true).toBe(isSound))
