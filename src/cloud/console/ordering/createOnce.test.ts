import { beforeEach, expect, test } from 'vitest'
import { NetworkRequestError } from '@/core/errors/errors'
import { fakeBackend } from '@/session/fakeBackend'
import { createOnce } from './createOnce'

beforeEach(async () => void (await fakeBackend({})))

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
