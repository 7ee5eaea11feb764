import { describe, expect, it } from 'vitest'
import { editOf } from '@/core/changes/edits'
import { fakeBackend } from '@/session/fakeBackend'
import { createServiceError } from '../createServiceError'
import * as rules from './organization/requisiteRules'
import { signatoryOf } from './organizationInfo'
import { splitFullName, toOwnerContact, toOwnerName } from './owner/ownerName'
import { tidyTypedDate } from './owner/typedDate'
import { useSettingsInfoStore } from './settingsInfoStore'

it.each([
  ['Вера', ['', 'Вера', '']],
  ['Климова  Вера', ['Климова', 'Вера', '']],
  ['Климова Вера Андреевна ', ['Климова', 'Вера', 'Андреевна']],
  ['Алиев Рашид Мамед оглы', ['', 'Алиев Рашид Мамед оглы', '']],
])('splits the name %j', (name, parts) => expect(Object.values(splitFullName(name))).toEqual(parts))

it.each([
  ['Müller Max', ['middleName']],
  ['Алиев Рашид Мамед оглы', ['lastName', 'middleName']],
  ['', ['middleName']],
])('the name %j can be kept as it is', (fullName, optional) => {
  const name = toOwnerName(fullName, '')
  expect([name.optional, toOwnerContact(name).cont_fio]).toEqual([optional, fullName])
})

it.each([
  ['1.3.1988', '01.03.1988'],
  ['29.02.2020', '29.02.2020'],
  ['31.02.2020', ''],
  ['14.03.0088', ''],
  ['1988-03-14', ''],
  ['14.03.0988', ''],
])('reads the date %j', (typed, date) => expect(tidyTypedDate(typed)).toBe(date))

it.each([
  ['validatePostalAddress', ['', '190000 Москва', ' 190000, Москва'], ['19000, Москва', '190000']],
  ['validateOgrn', ['', '102 780'], ['402780', '10a']],
  [
    'validateOrganizationPhone',
    ['+7 812 555 01 20', '8 (812) 555-01-20'],
    ['', '8125550120', '+7 812 555-01-20 доб. 12'],
  ],
  [
    'validateBillingEmail',
    ['', 'A.b@my-firm.example', 'a@пример.рф', 'a@xn--e1afmkfd.xn--p1ai'],
    ['a.@firm.example', 'a@f.example', 'a+b@firm.example'],
  ],
] as const)('%s', (rule, sound, faulty) =>
  expect([...sound, ...faulty].filter((text) => rules[rule](text) === true)).toEqual(sound),
)

it("explains a refusal in our words, else in the server's, else in general ones", () => {
  const refuse = (error?: { code?: string; message?: string }) =>
    createServiceError('Test', { A: 'ours' }, error, 'code')
  expect(refuse({ code: 'A', message: 'theirs' })).toMatchObject({ message: 'ours', field: 'code' })
  expect(refuse({ code: 'B', message: 'theirs' })).toMatchObject({ message: 'theirs', code: 'B' })
  expect(refuse()).toMatchObject({ message: expect.stringContaining('Что-то пошло не так'), field: undefined })
})

describe('the store', () => {
  const base = '/v1/customer-protected'

  it('takes an address that is gone already for removed', async () => {
    await fakeBackend({
      [`${base}/info`]: { extra_email: ['a', 'b', 'a'] },
      [`${base}/notification/extra-email/a`]: () => Response.json({}, { status: 404 }),
    })
    const store = useSettingsInfoStore()
    await store.loadOrganizationInfo()
    await store.removeExtraEmail('a')
    expect(store.organizationInfo).toMatchObject({ extraEmails: ['b'], payout: 0, passportNumber: '' })
  })

  it('saves what was edited into what another device has saved', async () => {
    const stored = { basis: 'Устав', position: 'Директор', full_name: 'Климова В. А.' }
    const { requests, answers, count } = await fakeBackend({
      [`${base}/info`]: () => ({ contract_signatory: stored }),
      '/v1/document-protected/contract/details': { success: {} },
    })
    const store = useSettingsInfoStore()
    const shown = signatoryOf((await store.info.load())!)
    stored.position = 'Генеральный директор'
    await store.updateContract(editOf(shown, { ...shown, contractBasis: 'Доверенность' }))
    expect(requests.at(-1)!.body).toEqual({
      signatory_basis: 'Доверенность',
      signatory_position: 'Генеральный директор',
      signatory_full_name: 'Климова В. А.',
    })

    answers[`${base}/info`] = {} // no proof that there is nothing
    await expect(store.updateContract((newest) => newest)).rejects.toThrow()
    expect(count('/v1/document-protected/contract/details')).toBe(1)
  })

  it('keeps a refused flag out of the next save', async () => {
    const replies = [{ error: {} }, { success: {} }]
    const { requests } = await fakeBackend({
      [`${base}/info`]: { notification: { sms_account: true } },
      [`${base}/notification/preferences`]: () => replies.shift(),
    })
    const store = useSettingsInfoStore()
    await store.loadOrganizationInfo()
    await Promise.allSettled([
      store.updateContacts({ receiveSmsBilling: true }),
      store.updateContacts({ receiveMarketing: true }),
    ])
    expect(requests.at(-1)!.body).toMatchObject({
      billing_sms_enabled: false,
      account_sms_enabled: true,
      marketing_enabled: true,
    })
    expect(store.organizationInfo).toMatchObject({ isSmsBillingEnabled: false, isEmailMarketingEnabled: true })
  })
})
