import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { usePayment } from './usePayment'

test('the refused action goes on once, after the balance has been read anew; without a payment never', async () => {
  let answerRecord!: (record: object) => void
  await fakeBackend({ 'main.get_customer': () => new Promise((resolve) => (answerRecord = resolve)) })
  const payment = usePayment()
  const order = vi.fn()

  const opened = payment.open({ service: { cost: 90 } }).then(order)
  void payment.finish()
  void payment.finish()
  payment.dismiss() // too late: it is paid
  await vi.waitFor(() => expect(answerRecord).toBeDefined())
  expect(payment.state.behavior).toBeDefined()
  expect(order).not.toHaveBeenCalled()
  answerRecord({ id: 1 })
  await opened
  expect(order.mock.calls).toEqual([[true]])
  expect(payment.state.behavior).toBeUndefined()

  const dismissed = payment.open({ service: { cost: 90 } })
  payment.dismiss()
  expect(await dismissed).toBe(false)
})
