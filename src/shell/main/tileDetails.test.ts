import { expect, test } from 'vitest'
import { createCustomerModel, type ReceivedCustomer } from '@/session/customerModel'
import { tileDetails, tileMark } from './tileDetails'

const nbsp = '\u00A0'
const customer = (record: ReceivedCustomer) => createCustomerModel(record)

test.each([
  ['sites', { usage: { sites: 1 } }, { text: '1 сайт' }],
  ['sites', { usage: { sites: 3 } }, { text: '3 сайта' }],
  ['sites', { usage: { sites: 0 }, plan: { sites: 5 } }, { text: 'Управление сайтами' }],
  ['sites', { usage: { sites: 5 }, plan: { sites: 4 } }, { text: '5 из 4', used: 100 }],
  ['mysql', { usage: { mysql: 5 } }, { text: `5 баз${nbsp}данных` }],
  ['fm', { usage: { quotaSize: 12_400 }, plan: { quota: 30_000 } }, { text: '12,4 из 30 ГБ' }],
  ['fm', { usage: { quotaSize: 900, mysqlSize: 600 }, plan: { group: 'dedicated' } }, { text: '1,5 ГБ' }],
  ['mail', { usage: { mailSize: 51.2 }, plan: { mailQuota: 100 } }, { text: '0,1 из 0,1 ГБ', used: 51.2 }],
  ['dns', {}, undefined],
] as [string, ReceivedCustomer, object | undefined][])(
  'a tile says how much is used: %s %j',
  (path, record, expected) => {
    if (expected) expect(tileDetails(path, customer(record))).toMatchObject(expected)
    else expect(tileDetails(path, customer(record))).toBeUndefined()
  },
)

test('mail is warned about before and after its space has run out', () => {
  const mark = (mailSize: number) =>
    tileMark('mail', customer({ usage: { mailSize }, plan: { mailQuota: 1000 }, warnings: { smtpBlocked: true } }))
      ?.title
  expect(mark(950)).toBe('Заканчивается место для почтовых ящиков. Есть заблокированная почта')
  expect(mark(1000)).toBe('Закончилось место для почтовых ящиков. Есть заблокированная почта')
  expect(mark(10)).toBe('Есть заблокированная почта')
})
