import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AppError, CommonRequestError, NetworkRequestError } from '../errors/errors'
import { RefusalError } from '../errors/refusals'
import { createOnce } from './createOnce'

type Server = { id: number; name: string; plan: string }
let servers: Server[]
/** The list beside the button. */
let shown: Server[] | undefined
/** How the next orders end; "lost": made, but the reply doesn't arrive. */
let endings: (Error | 'lost')[]
let orders: number

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  servers = [{ id: 1, name: 'web', plan: 'small' }]
  shown = undefined
  endings = []
  orders = 0
})
afterEach(() => void vi.useRealTimers())

const start = () =>
  createOnce({
    async create(order: Omit<Server, 'id'>) {
      orders++
      const ending = endings.shift()
      if (ending instanceof Error) throw ending
      servers.push({ ...order, id: servers.length + 1 })
      if (ending) throw new NetworkRequestError()
      return servers.at(-1)!
    },
    find: async ({ name, plan }) => servers.filter((server) => server.name === name && server.plan === plan),
    known: () => shown,
  })
const web = { name: 'web', plan: 'small' }
const bigger = { name: 'web', plan: 'big' }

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

const checking = 'Прошлый запрос ещё проверяется'
const asks = 'Прошлый запрос принят'
test.each`
  seconds | next      | made     | sees     | ending      | why
  ${5}    | ${web}    | ${false} | ${false} | ${checking} | ${'the back end may still be at work'}
  ${5}    | ${web}    | ${true}  | ${true}  | ${asks}     | ${'it may be what he has pressed for'}
  ${5}    | ${bigger} | ${true}  | ${true}  | ${3}        | ${'it is another one'}
  ${5}    | ${bigger} | ${true}  | ${false} | ${asks}     | ${'he may want it in place of the first'}
  ${90}   | ${web}    | ${true}  | ${false} | ${asks}     | ${'nobody has told him of the first'}
  ${90}   | ${web}    | ${true}  | ${true}  | ${3}        | ${'the list has shown the first'}
  ${90}   | ${web}    | ${false} | ${false} | ${2}        | ${'nothing will come of the first any more'}
`(
  'pressed $seconds s after an order without an answer: $ending, since $why',
  async ({ seconds, next, made, sees, ending }) => {
    const send = start()
    endings = [new NetworkRequestError({ change: 'unanswered' })]
    await expect(send(web)).rejects.toThrow('запрос мог быть принят')
    if (made) servers.push({ ...web, id: 2 })
    if (sees) shown = servers
    vi.setSystemTime(Date.now() + seconds * 1000)
    if (typeof ending === 'number') expect(await send(next)).toMatchObject({ ...next, id: ending })
    else await expect(send(next)).rejects.toThrow(ending)
    if (ending === asks) expect(await send(next)).toMatchObject({ id: 3 })
  },
)

test('what the service itself has failed at, and is not there, may go out again at once', async () => {
  const send = start()
  endings = [new CommonRequestError({ statusCode: 500 })]
  await expect(send(web)).rejects.toThrow(new AppError())
  expect(await send(web)).toMatchObject({ id: 2 })
})

test.each([new RefusalError('LIMIT'), new CommonRequestError({ statusCode: 409 })])(
  'a "no" is thrown on, and nothing is looked for: %s',
  async (refusal) => {
    endings = [refusal]
    await expect(start()(web)).rejects.toBe(refusal)
  },
)
