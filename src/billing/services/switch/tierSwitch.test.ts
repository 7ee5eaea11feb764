import { expect, test } from 'vitest'
import {
  buildTierSwitchRequest,
  createTierSwitchForm,
  SwitchPersonType,
  validateEmailAddress,
  validateFullName,
  validateInn,
  validateKpp,
  validateOrgPhoneNumber,
} from './tierSwitch'

test.each([
  [validateFullName, ['Вера Климова'], ['Вера']],
  [validateEmailAddress, ['a@mail.example', 'a.b-c@my.mail.ru'], ['a.@mail.ru', 'a@m.ru', 'a'.repeat(200)]],
  [validateOrgPhoneNumber, ['+123456'], ['+12345', '123456']],
  [validateInn, ['1234567890', '123456789012'], ['12345678901']],
  [validateKpp, ['', '123456789'], ['12345678']],
])('field rule %#', (rule, right, wrong) => {
  expect([...right, ...wrong].filter((value) => rule(value) === true)).toEqual(right)
})

test('a request holds only what its kind of payer has', () => {
  const form = { ...createTierSwitchForm(), planName: 'Pro', kpp: '123456789' }
  expect(buildTierSwitchRequest(form)).toEqual({ plan_name: 'Pro', to_hosting: {} })
  const kppIn = (country: string) =>
    buildTierSwitchRequest({ ...form, country, personType: SwitchPersonType.Org }).to_paid?.org_data?.kpp
  expect([kppIn('RU'), kppIn('KZ')]).toEqual(['123456789', null])
})
