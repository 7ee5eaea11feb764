import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import type { GetResponse } from '@/service-definitions/esiaProtected'
import { buildCompareRows, buildConfirmFields, type Field } from './fields'
import { useEsiaStore } from './flow/esiaStore'
import { identitiesOf, isOfOtherFlow, kindOf } from './flow/operation'
import { portalAddress, readReturn } from './flow/portal'
import { describeNewAdministrator } from './orders/administrators'

const byLabel = (fields: Field[]) => Object.fromEntries(fields.map(({ label, value }) => [label, value]))

beforeEach(() => {
  setActivePinia(createPinia())
  sessionStorage.clear()
})

test('the record of a trip serves its own token only, and hands out the sign-in address once', () => {
  const store = useEsiaStore()
  store.saveAdminType('a', 'Legal')
  store.startRelogin({ flow: 'renew', token: 'a', expectedState: 's' }, 'https://portal.example/in')
  expect([store.consumeReloginUrl(), store.consumeReloginUrl()]).toEqual(['https://portal.example/in', undefined])

  store.saveCodeState('b', { code: 'c', state: 'other' })
  store.removeAdminType('b')
  expect(store.getStoredCodeState('a')).toEqual({ state: 's' })
  expect(store.getStoredCodeState('b')).toEqual({})
  expect(store.restoreAdminType('a')).toBe('Legal')

  store.saveCodeState('a', { code: 'c', state: 's' })
  store.startAuthorization({ flow: 'renew', token: 'a', expectedState: 'next' })
  expect(store.getStoredCodeState('a')).toEqual({ state: 'next' })
})

test.each(['{', 'null', '[null]', '{"version":0,"token":"a","expectedState":"s"}'])('stored %s is nothing', (text) => {
  for (const key of ['zorun-esia-flow', 'zorun-esia-sign-ins']) sessionStorage.setItem(key, text)
  expect([useEsiaStore().getReturnContext(), useEsiaStore().getCachedSignIns()]).toEqual([undefined, []])
})

test.each([
  ['https://portal.example/in?state=1', true],
  [`${location.origin}/portal`, true],
  ['http://portal.example/in', false],
  ['javascript:alert(1)', false],
  [`blob:${location.origin}/1`, false],
  ['//portal.example', false],
])('the portal may be at %s: %s', (address, isFollowed) => expect(Boolean(portalAddress(address))).toBe(isFollowed))

test('a description counts only beside its error', () =>
  expect(readReturn({ state: ['a', 'b'], code: '', error_description: 'x' })).toEqual({ state: 'a' }))

test.each<[GetResponse, boolean]>([
  [{ operation_name: 'bind', success: {} }, false],
  [{ operation_name: 'handover', success: {} }, true],
  [{ success: {} }, true],
  [{ operation_name: 'handover', status: 'REVOKED' }, false],
  [{ error: { code: 'RATE_LIMITED' } }, false],
])('%j is of another flow than "bind": %s', (reply, isOther) => expect(isOfOtherFlow(reply, 'bind')).toBe(isOther))

test('who may be chosen, and who stays a person', () => {
  const orgs = [
    { name: 'ООО', inn: '1' },
    { name: 'ИП', type: 'BUSINESS' as const },
  ]
  const info = { registry_user_info: { fio: 'Вера', orgs } }
  expect(identitiesOf(info, 'register').map(({ id }) => id)).toEqual(['personal', '1', 'ИП'])
  expect(identitiesOf(info, 'bind', true).map(({ id }) => id)).toEqual(['1'])
  expect([kindOf(info, 'register'), kindOf({ ...info, user_info: {} }, 'bind')]).toEqual(['Legal', 'Physical'])
})

test('the back end decides which rows match', () => {
  const user_info = { fio: 'Вера', birthday: '1990-07-15', identity_document: { series: '40' } }
  const info = { user_info, registry_user_info: { fio: 'Вера', document: '45 1' }, not_matched_fields: ['fio'] }
  expect(buildCompareRows(undefined, info).map(Object.values)).toEqual([
    ['ФИО', 'Вера', 'Вера', false],
    ['Серия и номер паспорта', '40', '45 1', true],
    ['Дата рождения', '15.07.1990', '—', true],
  ])
  expect(buildCompareRows(undefined, info, false).map(({ gosuslugi }) => gosuslugi)).toEqual(['Вера', '—'])
})

test("a sole trader's card is the person's, with his taxpayer number", () => {
  const info = { registry_user_info: { fio: 'Вера', inn: '78', address: { country_code: 'XX' } } }
  const card = byLabel(buildConfirmFields(info, { type: 'BUSINESS', inn: '1' }, false))
  expect(card).toMatchObject({ ФИО: 'Вера', ИНН: '78', Страна: '-', Адрес: '—' })
})

test('a new administrator that is an organisation', () => {
  const legal_address = { country_code: 'RU', region: 'Москва', city: 'Москва', frame: '3', building: '2', house: '1' }
  const { lines, fields } = describeNewAdministrator({
    id: 1,
    fqdn: [],
    legal_entity: { full_name: 'ООО', legal_address },
  })
  expect(lines).toEqual(['ООО'])
  expect(byLabel(fields)).toMatchObject({ КПП: '—', 'Юридический адрес': 'Россия, Москва, д. 1, стр. 2, корп. 3' })
})
