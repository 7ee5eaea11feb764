import { expect, test } from 'vitest'
import { connect } from '../ports'
import { AppError, createAbortError, isAbortError, NetworkRequestError, UnauthorizedRequestError } from './errors'
import { createOnce, unlessDone } from './lostReply'

test('only an unanswered change that is found made is forgiven', async () => {
  const lost = new NetworkRequestError()
  const found = unlessDone(async () => 'made')
  expect(await found(lost)).toBe('made')
  for (const answer of [new AppError(), createAbortError(), new UnauthorizedRequestError()])
    await expect(found(answer)).rejects.toBe(answer)
  await expect(unlessDone(async () => false)(lost)).rejects.toBe(lost)
  await expect(unlessDone(() => Promise.reject(new Error()))(lost)).rejects.toBe(lost)
})

function start() {
  const backend = { items: [{ id: 'old', name: 'web' }], takesOrders: true, losesReply: true, isDown: false }
  const send = createOnce({
    async create(name: string) {
      if (backend.takesOrders) backend.items.push({ id: `new${backend.items.length}`, name })
      if (backend.losesReply) throw new NetworkRequestError()
      return backend.items.at(-1)!
    },
    async findNamesakes(name) {
      if (backend.isDown && backend.items.length > 1) throw new NetworkRequestError()
      return backend.items.filter((item) => item.name === name)
    },
  })
  return { backend, send }
}

test('an order whose reply is lost is found by its name', async () => {
  expect((await start().send('web')).created.id).toBe('new1')
})

test('an older namesake does not pass for the order', async () => {
  const { backend, send } = start()
  backend.takesOrders = false
  await expect(send('web')).rejects.toThrow(NetworkRequestError)
  Object.assign(backend, { takesOrders: true, losesReply: false })
  expect((await send('web')).created.id).toBe('new1')
})

test('nothing is ordered again until the fate of the first order is known, under whatever name', async () => {
  const { backend, send } = start()
  backend.isDown = true
  await expect(send('web')).rejects.toThrow()
  await expect(send('web')).rejects.toThrow()
  backend.isDown = false
  expect(await send('other')).toMatchObject({ created: { id: 'new1' }, request: 'web' })
  expect(backend.items).toHaveLength(2)
})

test('nothing is ordered for the account that the customer has switched to meanwhile', async () => {
  const listeners: (() => void)[] = []
  connect({ onCustomerLeft: (listener) => (listeners.push(listener), () => {}) })
  const { backend, send } = start()
  const sent = send('web').catch(isAbortError)
  await Promise.resolve()
  listeners.forEach((tell) => tell())
  expect(await sent).toBe(true)
  expect(backend.items).toHaveLength(1)
})
