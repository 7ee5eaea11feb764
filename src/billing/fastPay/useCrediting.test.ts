import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { PaymentType } from '@/service-definitions/payment.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { injectPaymentWatch, type PaymentWatch } from '../paymentWatch'
import { useCrediting } from './useCrediting'

let backend: Awaited<ReturnType<typeof fakeBackend>>
const finish = vi.fn()
let crediting: ReturnType<typeof useCrediting>
let codes: PaymentWatch
let close: () => void

async function openDialog() {
  const CodeBlock = defineComponent({ setup: () => ((codes = injectPaymentWatch()!), () => null) })
  const dialog = mount(defineComponent({ setup: () => ((crediting = useCrediting(finish)), () => h(CodeBlock)) }))
  close = () => dialog.unmount()
  await flushPromises()
  await crediting.recall('', () => {})
  return crediting
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  backend = await fakeBackend({ '/v1/payment/status': { status: 'NOT_COFIRMED' } })
  finish.mockReset()
  localStorage.clear()
  await openDialog()
})
afterEach(() => vi.useRealTimers())
enableAutoUnmount(afterEach)

const settle = async (ms = 0) => {
  await vi.advanceTimersByTimeAsync(ms)
  for (let turn = 0; turn < 10; turn++) await flushPromises()
}
const report = (report: object, origin = location.origin) =>
  window.dispatchEvent(new MessageEvent('message', { origin, data: JSON.stringify(report) }))
const failure = { name: 'pay-gateway-complete', paymentId: '7', status: 'error' }

test('asks until the money is there, through failed questions', async () => {
  const statuses = [new Response('', { status: 400 }), { status: 'NOT_COFIRMED' }, { status: 'CONFIRMED' }]
  backend.answers['/v1/payment/status'] = () => statuses.shift()
  crediting.wait(7)
  for (let polls = 0; polls < 4; polls++) await settle(5_000)
  expect(finish.mock.calls).toEqual([[true]])
  expect(backend.count('/v1/payment/status')).toBe(3)
})

test('a failure is believed from the gateway alone, once, and about the awaited payment', async () => {
  crediting.wait(7)
  await settle()
  report({ ...failure, paymentId: 8 })
  report({ ...failure, status: 'success' })
  report(failure, 'https://elsewhere.example')
  expect(finish).not.toHaveBeenCalled()
  report(failure)
  report(failure)
  expect(finish.mock.calls).toEqual([[false]])
})

test.each([
  ['CONFIRMED', [[true]], 0],
  ['CANCELED', [], 1],
])('a payment that was given up for another turns out %s', async (status, ends, cancellations) => {
  const onCanceled = vi.fn()
  crediting.wait(7, onCanceled)
  await settle()
  crediting.leave()
  report(failure)
  crediting.wait(8)
  await settle()
  backend.answers['/v1/payment/status'] = (body: unknown) => (JSON.stringify(body).includes('7') ? { status } : {})
  await settle(5_000)
  await settle(5_000)
  expect(finish.mock.calls).toEqual(ends)
  expect(onCanceled).toHaveBeenCalledTimes(cancellations)
})

test.each([7, 8])('of the payments that two tabs have left open, the next dialog drops only %s', async (canceled) => {
  const otherTab = await openDialog()
  ;(await openDialog()).wait(7)
  await settle()
  otherTab.wait(8)
  await settle(10_000)
  const isAbout = (body: unknown) => JSON.stringify(body).includes(String(canceled))
  backend.answers['/v1/payment/status'] = (body: unknown) => (isAbout(body) ? { status: 'CANCELED' } : {})
  expect((await openDialog()).mayBePaid()).toBe(true)
  backend.answers['/v1/payment/status'] = { status: 'CANCELED' }
  expect((await openDialog()).mayBePaid()).toBe(false)
})

test.each([
  ["of codes that have led to the bank's page", true],
  ['not of those that were only glanced at', false],
])('the next dialog warns %s', async (_, hasLeft) => {
  for (const paymentExternalId of ['7', '8']) codes.add({ paymentExternalId, type: PaymentType.PAYKEEPER }, () => {})
  await settle()
  if (hasLeft) document.dispatchEvent(new Event('visibilitychange'))
  close()
  await settle(10_000)
  expect((await openDialog()).mayBePaid()).toBe(hasLeft)
})
