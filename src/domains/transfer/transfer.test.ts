import { expect, test } from 'vitest'
import { decodeTicketPayload } from '@/core/links/ticketLink'
import { PersonField } from '@/service-definitions/registrantFields'
import { toTransferForm } from './administratorForm'
import { isTransferableName, validateAuthCode } from './rules'
import { assistedTransferTicket } from './tickets'

test.each([
  ['abc <>', true],
  ['a'.repeat(33), false],
  ['abcdeф', false],
])('auth code "%s"', (code, isValid) => expect(validateAuthCode(code) === true).toBe(isValid))

test.each([
  ['a.ru/', true],
  ['Пример.РФ', true],
  ['xn--e1afmkfd.xn--p1ai', true],
  ['shop-.ru', false],
  ['*.shop.ru', false],
])('name "%s"', (name, isValid) => expect(isTransferableName(name)).toBe(isValid))

test('the lines for a national registry leave out what is empty', () => {
  const { COUNTRY, LOCAL_CITY, RUSSIAN_ID_NUMBER, RUSSIAN_BIRTHDAY } = PersonField
  const fields = {
    [COUNTRY]: 'KZ',
    [LOCAL_CITY]: ' Алматы ',
    [RUSSIAN_ID_NUMBER]: 'N1',
    [RUSSIAN_BIRTHDAY]: '01.02.1990',
  }
  expect(toTransferForm({ type: 'PERSON', fields })).toMatchObject({
    personLocation: 'Казахстан, Алматы',
    idInfo: 'N1',
    birthday: '01.02.1990',
  })
})

test('a ticket names the other account only where that is the obstacle', () => {
  const textOf = (link: string) => JSON.parse(decodeTicketPayload(link.split('=')[1]!)).text
  expect(textOf(assistedTransferTicket(['a.ru'], true))).toContain(
    'домен a.ru. \nДомен находится на другом аккаунте.\n\n',
  )
  expect(textOf(assistedTransferTicket(['a.ru'], false))).not.toContain('аккаунте')
  expect(textOf(assistedTransferTicket(['a.ru', 'b.ru'], false))).toContain('домены:\n\na.ru\nb.ru\n\n')
})
