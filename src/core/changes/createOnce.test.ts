import { beforeEach, expect, test, vi } from 'vitest'
import { CommonRequestError, NetworkRequestError } from '../errors/errors'
import { RefusalError } from '../errors/refusals'
import { createOnce } from './createOnce'

type Server = { id: number; name: string; plan: string }
let servers: Server[]
/** How the next orders end; "lost": made, but the reply doesn't arrive. */
let endings: (Error | 'lost')[]
let orders: number

beforeEach(() => {
  servers = [{ id: 1, name: 'web', plan: 'small' }]
  endings = []
  orders = 0
})

const start = (isFree = false) =>
  createOnce({
    isFree,
    async create(order: Omit<Server, 'id'>) {
      orders++
      const ending = endings.shift()
      if (ending instanceof Error) throw ending
      servers.push({ ...order, id: servers.length + 1 })
      if (ending) throw new NetworkRequestError()
      return servers.at(-1)!
    },
    find: async ({ name, plan }) => servers.filter((server) => server.name === name && server.plan === plan),
  })
const web = { name: 'web', plan: 'small' }

test('a lost reply: the new record is found, not its older namesake', async () => {
  endings = ['lost']
  expect(await start()(web)).toMatchObject({ id: 2 })
  expect(orders).toBe(1)
})

test('where what stood there could not be read, no namesake passes for the new record', async () => {
  const find = vi.fn(async () => servers).mockRejectedValueOnce(new NetworkRequestError())
  const create = () => Promise.reject(new NetworkRequestError())
  await expect(createOnce({ create, find })(web)).rejects.toThrow('Проверьте это, прежде чем отправлять')
})

test('a failure without an answer is no success, however alike the last order was', async () => {
  const send = start()
  await send(web)
  endings = [new CommonRequestError({ statusCode: 500 })]
  await expect(send(web)).rejects.toThrow('запрос мог быть принят')
  expect(await send(web)).toMatchObject({ id: 3 }) // it wasn't there yet, so it is ordered
})

test('what has been made later is found before the next attempt, and what was edited since is not sent unasked', async () => {
  const send = start()
  const bigger = { name: 'web', plan: 'big' }
  for (const next of [web, bigger]) {
    endings = [new NetworkRequestError()]
    await expect(send(web)).rejects.toThrow('запрос мог быть принят')
    servers.push({ ...web, id: 10 + servers.length })
    if (next === web) expect(await send(next)).toBe(servers.at(-1))
    else await expect(send(next)).rejects.toThrow('Прошлый запрос принят')
  }
  expect(orders).toBe(2)
  expect(await send(bigger)).toMatchObject(bigger)
})

test('what may be ordered again is not taken for the answer to the next press', async () => {
  const create = vi.fn(async (name: string): Promise<Server> => {
    servers.push({ id: servers.length + 1, name, plan: '' })
    if (create.mock.calls.length === 1) throw new NetworkRequestError()
    return servers.at(-1)!
  })
  const find = vi.fn(async () => servers).mockRejectedValueOnce(new NetworkRequestError())
  const send = createOnce({ create, find, known: () => servers.slice(0, 1), mayRepeat: true })
  await expect(send('run')).rejects.toThrow('Нажмите ещё раз')
  await expect(send('run')).rejects.toThrow('Прошлый запрос принят, а новый не отправлен')
  expect(await send('run')).toMatchObject({ id: 3 })
})

test('what is free and was edited goes out at once', async () => {
  const send = start(true)
  endings = [new NetworkRequestError()]
  await expect(send(web)).rejects.toThrow()
  servers.push({ ...web, id: 10 })
  expect(await send({ name: 'web', plan: 'big' })).toMatchObject({ plan: 'big' })
})

test.each([new RefusalError('LIMIT'), new CommonRequestError({ statusCode: 409 })])(
  'a "no" is thrown on, and nothing is looked for: %s',
  async (refusal) => {
    endings = [refusal]
    await expect(start()(web)).rejects.toBe(refusal)
  },
)

test('what a page loaded anew has sent before is looked for first', async () => {
  servers.push({ ...web, id: 2 })
  expect(await start()(web, [1])).toMatchObject({ id: 2 })
  expect(orders).toBe(0)
})
