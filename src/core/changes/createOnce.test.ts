import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AppError, CommonRequestError, NetworkRequestError } from '../errors/errors'
import { RefusalError } from '../errors/refusals'
import { createOnce } from './createOnce'
import { attempt } from './outcome'

type Server = { id: number; name: string }
let servers: Server[]
/** How the next orders end; "lost": made, but the reply doesn't arrive. */
let endings: (Error | 'lost')[]
let orders: number
const find = vi.fn(async ({ name }: Pick<Server, 'name'>) => servers.filter((server) => server.name === name))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  localStorage.clear()
  servers = [{ id: 1, name: 'web' }]
  endings = []
  orders = 0
})
afterEach(() => void vi.useRealTimers())

/** From a form of its own. */
const order = (name = 'web', region = 'Moscow') =>
  createOnce({
    order: () => `server ${region}`,
    async create() {
      orders++
      const ending = endings.shift()
      if (ending instanceof Error) throw ending
      servers.push({ name, id: servers.length + 1 })
      if (ending) throw new NetworkRequestError({ change: 'unanswered' })
      return servers.at(-1)!
    },
    find,
    failure: 'Сервер не создан',
  })({ name })

const unanswered = () => new NetworkRequestError({ change: 'unanswered' })
const doubt = 'запрос мог быть принят'
const checking = 'Прошлый запрос ещё проверяется'
/** Nobody can look it up. */
const unchecked = 'Прошлый запрос мог быть принят'
const accepted = 'Прошлый запрос принят'

test('a lost reply: the new record is found, not its older namesake, and the next order is one of its own', async () => {
  endings = ['lost']
  expect(await order()).toMatchObject({ id: 2 })
  expect(await order()).toMatchObject({ id: 3 })
  expect(orders).toBe(2)
})

test('where what stood there could not be read, no namesake passes for the new record', async () => {
  find.mockRejectedValueOnce(new NetworkRequestError())
  endings = [unanswered()]
  await expect(order()).rejects.toThrow(doubt)
  await expect(order()).rejects.toThrow(unchecked)
})

test.each`
  seconds | made     | ending      | why
  ${5}    | ${false} | ${checking} | ${'the back end may still be at work'}
  ${5}    | ${true}  | ${accepted} | ${'it may be what he has pressed for'}
  ${90}   | ${true}  | ${accepted} | ${'nobody has told him of the first'}
  ${90}   | ${false} | ${2}        | ${'nothing will come of the first any more'}
  ${700}  | ${true}  | ${3}        | ${'he has seen the first by now'}
`('pressed in another form $seconds s after no answer: $ending, since $why', async ({ seconds, made, ending }) => {
  endings = [unanswered()]
  await expect(order()).rejects.toThrow(doubt)
  if (made) servers.push({ name: 'web', id: 2 })
  vi.setSystemTime(Date.now() + seconds * 1000)
  if (typeof ending === 'number') expect(await order('proposed')).toMatchObject({ id: ending })
  else await expect(order('proposed')).rejects.toThrow(ending)
  if (ending === accepted) expect(await order()).toMatchObject({ id: 3 })
})

test('an order elsewhere goes out while one is in doubt', async () => {
  endings = [unanswered()]
  await expect(order()).rejects.toThrow(doubt)
  expect(await order('web', 'Kazan')).toMatchObject({ id: 2 })
})

test('what the service itself has failed at may go out again at once, unless it is there after all', async () => {
  const failure = new CommonRequestError({ statusCode: 500 })
  endings = [failure, failure]
  await expect(order()).rejects.toThrow(new AppError('Сервер не создан'))
  find.mockImplementationOnce(find.getMockImplementation()!).mockRejectedValueOnce(failure)
  await expect(order()).rejects.toThrow(doubt)
  expect(await order()).toMatchObject({ id: 2 })
})

test.each([new RefusalError('LIMIT'), new CommonRequestError({ statusCode: 409 })])(
  'a "no" holds nothing up: %s',
  async (refusal) => {
    endings = [refusal]
    await expect(order()).rejects.toThrow(refusal instanceof RefusalError ? refusal : 'Сервер не создан')
    expect(await order()).toMatchObject({ id: 2 })
  },
)

test('an order that nobody can look up waits for a minute, too', async () => {
  const buy = vi.fn().mockRejectedValueOnce(unanswered()).mockResolvedValue('bought')
  const press = () => attempt(buy, { order: 'certificate shop.ru', doubt: 'Проверьте баланс' })
  await expect(press()).rejects.toThrow('Проверьте баланс')
  await expect(press()).rejects.toThrow(unchecked)
  vi.setSystemTime(Date.now() + 61_000)
  expect(await press()).toBe('bought')
})
