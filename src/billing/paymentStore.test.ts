import { beforeEach, expect, test } from 'vitest'
import { isUnanswered } from '@/core/changes/outcome'
import { useAuthStore } from '@/session/auth'
import { fakeBackend } from '@/session/fakeBackend'
import { PaykeeperBank, usePaymentCreateStore } from './paymentCreateStore'
import { PaymentStatus, usePaymentStore } from './paymentStore'

let backend: Awaited<ReturnType<typeof fakeBackend>>
let store: ReturnType<typeof usePaymentStore>

beforeEach(async () => {
  localStorage.clear()
  backend = await fakeBackend({
    '/v1/payment/currency/rate': {
      rate: [{ currency: 'USD', value: 90 }, { currency: 'EUR', value: 0 }, { value: 5 }],
    },
    '/v1/payment/payer': { person_payer: [{ name: 'Вера' }] },
  })
  store = usePaymentStore()
  await useAuthStore().setToken('own token')
})
const lastBody = () => backend.requests.at(-1)?.body

test('rates of the last hour are not asked for again; another account begins with none', async () => {
  expect(await store.loadCurrencyRates(false)).toEqual({ USD: 90 })
  await store.loadCurrencyRates(false)
  expect(backend.count('/v1/payment/currency/rate')).toBe(1)
  useAuthStore().notifyAboutSwitch()
  expect(store.currencyRates).toBeNull()
})

test("another account's payers are read with its token and not kept", async () => {
  await store.loadPayers()
  backend.answers['/v1/payment/payer'] = { org_payer: [{ name: 'Ветер' }] }
  expect(await store.loadPayers('their token')).toMatchObject([{ name: 'Ветер' }])
  expect(backend.requests.at(-1)?.headers.get('authorization')).toBe('Bearer their token')
  expect(store.payers).toMatchObject([{ name: 'Вера' }])
})

test('periods of a plan are calculated for the usual months; a refusal says why', async () => {
  backend.answers['/v1/payment/calculator'] = { success: {} }
  expect(await store.calculatePaymentPeriods({ optionTemplate: 'optimal_v4' })).toEqual([])
  expect(lastBody()).toEqual({ months: [1, 2, 3, 6, 12, 24], option_template: ['optimal_v4'] })

  backend.answers['/v1/payment/calculator'] = { error: { code: 'INVALID_PERIOD' } }
  await expect(store.calculatePaymentPeriods({ months: [99] })).rejects.toMatchObject({
    name: 'RefusalError',
    code: 'INVALID_PERIOD',
    message: 'Неверный период оплаты',
  })
  expect(lastBody()).toEqual({ months: [99] })
})

test.each([
  ['CONFIRMED', PaymentStatus.Confirmed],
  ['CANCELED', PaymentStatus.Canceled],
  ['NOT_COFIRMED', PaymentStatus.NotConfirmed],
  [undefined, PaymentStatus.NotConfirmed],
])('status %s', async (status, expected) => {
  backend.answers['/v1/payment/status'] = { status }
  expect(await store.getPaymentStatus({ paymentExternalId: 'x', type: 'PAYKEEPER' })).toBe(expected)
  expect(lastBody()).toEqual({ by_external_id: { external_id: 'x', type: 'PAYKEEPER' } })
})

test('each kind of payment is asked for in its own block', async () => {
  backend.answers['/v1/payment'] = { location: { payment_id: 1 }, error: { code: '_' } }
  const create = usePaymentCreateStore()
  const model = { amount: '100', recipient: '' }
  const common = { amount: 100, account_type: null, currency: null, customer_identifier: null, source: 'CP_PAY' }

  expect(await create.createBillPayment(model)).toEqual({ payment_id: 1 })
  expect(lastBody()).toEqual({ ...common, bill: { repeat_in_months: null } })
  await create.createReceiptPayment({ ...model, name: '' })
  expect(lastBody()).toEqual({ ...common, receipt: { address: null, name: '', repeat_in_months: null } })
  await create.createPaykeeperPayment({ ...model, bank: PaykeeperBank.Alfa })
  expect(lastBody()).toEqual({ ...common, paykeeper_alfa: {} })
  await create.createPaykeeperPayment({ ...model, recipient: 'free7' })
  expect(lastBody()).toEqual({ ...common, customer_identifier: 'free7', paykeeper: {} })
  await create.createYandexPayment({ ...model, source: 'CP_MODAL', way: 'CARD' })
  expect(lastBody()).toEqual({ amount: 100, source: 'CP_MODAL', yandex: { way: 'CARD' } })
})

test.each([
  ['INVALID_AMOUNT', 'Неправильная сумма'],
  ['EXTERNAL_ERROR', 'Что-то пошло не так. Попробуйте повторить позже или обратитесь в техническую поддержку.'],
])('a payment refused with %s', async (code, message) => {
  backend.answers['/v1/payment'] = { error: { code } }
  await expect(usePaymentCreateStore().createLinkedCardPayment({ amount: 5 })).rejects.toMatchObject({
    name: 'RefusalError',
    code,
    message,
  })
  expect(backend.count('/v1/payment')).toBe(1)
})

test('without an answer only a linked card may have been charged', async () => {
  backend.answers['/v1/payment'] = () => {
    throw new TypeError('cut')
  }
  const { createPaykeeperPayment, createLinkedCardPayment } = usePaymentCreateStore()
  const failureOf = (payment: Promise<unknown>) => payment.catch(isUnanswered)
  expect(await failureOf(createPaykeeperPayment({ amount: 5 }))).toBe(false)
  expect(await failureOf(createLinkedCardPayment({ amount: 5 }))).toBe(true)
})
