import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { useAuthStore } from '@/session/auth'
import { fakeBackend } from '@/session/fakeBackend'
import type { CreatePaymentModel } from '../paymentCreateStore'
import { mapPaymentMethod } from '../paymentModels'
import IndexCommonSbpProvider from './IndexCommonSbpProvider.vue'
import { PaymentAmountError } from './sbpState'

const refuse = (code: string) => ({ error: { code } })
const code = (name: string) => ({
  location: { url: `https://bank.example/${name}`, qr_image: name, external_payment_id: name },
})

let backend: Awaited<ReturnType<typeof fakeBackend>>
let model: CreatePaymentModel

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  backend = await fakeBackend({ '/v1/payment': code('first'), '/v1/payment/status': { status: 'NOT_COFIRMED' } })
  await useAuthStore().setToken('token')
  model = reactive({ amount: '100', currency: 'RUB', recipient: '', source: 'CP_MODAL' })
})
afterEach(() => vi.useRealTimers())

const settle = async (ms = 0) => {
  await vi.advanceTimersByTimeAsync(ms)
  // Requests pass through real promises and streams of the platform.
  for (let turn = 0; turn < 10; turn++) await flushPromises()
}
function show() {
  const method = mapPaymentMethod({ type: 'PAYKEEPER_ALFA', default_account_type: 'PERSON' }, (text) => text)
  const wrapper = mount(IndexCommonSbpProvider, {
    props: { paymentMethodPaykeeper: method, createPaymentModel: model },
    slots: { default: (state: object) => JSON.stringify(state) },
  })
  return { wrapper, state: () => JSON.parse(wrapper.text()) as Record<string, unknown> }
}
const created = () => backend.requests.filter(({ name }) => name === '/v1/payment').map(({ body }) => body)

test('a change takes the old code away at once, and only the last amount gets a new one', async () => {
  const { state, wrapper } = show()
  await settle()
  expect(state()).toMatchObject({ isLoading: false, qrImg: 'first', qrLink: 'https://bank.example/first' })

  model.amount = '200'
  await settle(1000)
  expect(state()).toMatchObject({ isLoading: true, qrImg: '', qrLink: '' })
  model.amount = '300'
  backend.answers['/v1/payment'] = refuse('UNAVAILABLE_METHOD')
  await settle(3000)
  expect(created()).toMatchObject([{ amount: 100, account_type: 'PERSON', paykeeper_alfa: {} }, { amount: 300 }])
  expect(state()).toMatchObject({ isLoading: false, qrImg: '', error: PaymentAmountError.External })
  expect(wrapper.emitted('error')).toEqual([[{ type: null }]])

  model.amount = '5'
  await settle(3000)
  expect(state()).toMatchObject({ isLoading: false, error: PaymentAmountError.MinAmount })
  expect(created()).toHaveLength(2)
})

test.each(['12.5', '1e3', '1,500'])('the amount "%s", which the field refuses, gets no code', async (amount) => {
  model.amount = amount
  const { state } = show()
  await settle()
  expect(state()).toMatchObject({ isLoading: false, error: PaymentAmountError.Format })
  expect(created()).toEqual([])
})

test('a script is no payment link', async () => {
  backend.answers['/v1/payment'] = { location: { ...code('first').location, url: 'javascript:alert(1)' } }
  const { state } = show()
  await settle()
  expect(state()).toMatchObject({ qrImg: '', qrLink: '', error: PaymentAmountError.External })
})

test('a code that has made way for another still counts when it is paid', async () => {
  const { wrapper } = show()
  await settle()
  backend.answers['/v1/payment'] = code('second')
  model.amount = '200'
  await settle(3000)
  backend.answers['/v1/payment/status'] = (body: unknown) => ({
    status: JSON.stringify(body).includes('first') ? 'CONFIRMED' : 'NOT_COFIRMED',
  })
  await settle(10_000)
  expect(wrapper.emitted('success')).toHaveLength(1)
})

test('a code that was paid while the phone dropped the page is asked after before the new one can be paid, too', async () => {
  const dropped = show()
  await settle()
  window.dispatchEvent(new Event('beforeunload'))
  dropped.wrapper.unmount()
  backend.answers['/v1/payment'] = () => new Promise(() => {})
  backend.answers['/v1/payment/status'] = { status: 'CONFIRMED' }
  const { wrapper } = show()
  await settle()
  expect(wrapper.emitted('success')).toHaveLength(1)
})

test('the bank is asked three times', async () => {
  const answers = [refuse('EXTERNAL_ERROR'), refuse('EXTERNAL_ERROR'), code('third')]
  backend.answers['/v1/payment'] = () => answers.shift() ?? refuse('EXTERNAL_ERROR')
  const { state, wrapper } = show()
  await settle()
  await settle(1000)
  await settle(1000)
  expect(state()).toMatchObject({ isLoading: false, qrImg: 'third', error: null })

  model.amount = '200'
  await settle(3000)
  await settle(1000)
  await settle(1000)
  expect(created()).toHaveLength(6)
  expect(wrapper.emitted('error')).toEqual([[{ type: PaymentAmountError.External }]])
})

test('watches until the payment has arrived, through failed questions', async () => {
  const statuses = ['NOT_COFIRMED', new Response('', { status: 400 }), 'CONFIRMED']
  backend.answers['/v1/payment/status'] = () => {
    const next = statuses.shift()
    return next instanceof Response ? next : { status: next }
  }
  const { wrapper } = show()
  await settle()
  for (let polls = 0; polls < 4; polls++) await settle(10_000)
  expect(wrapper.emitted('success')).toHaveLength(1)
  expect(backend.count('/v1/payment/status')).toBe(3)
})

test('a cancelled payment leaves no code to pay with; a closed provider asks nothing', async () => {
  backend.answers['/v1/payment/status'] = { status: 'CANCELED' }
  const { wrapper, state } = show()
  await settle()
  await settle(10_000)
  expect(state()).toMatchObject({ qrImg: '', qrLink: '', error: PaymentAmountError.External })
  expect(wrapper.emitted()).toEqual({})

  model.amount = '200'
  await settle(1000)
  wrapper.unmount()
  await settle(20_000)
  expect(created()).toHaveLength(1)
})
