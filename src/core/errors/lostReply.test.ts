/*
 * Checks what becomes of a change whose reply is lost: forgiven after a look-up, told to the
 * customer as doubtful, or, for an order, looked for before anything is sent again. Most tests
 * take a small in-memory back end from `start` and press its `send`, made by `createOnce`. Flags
 * on that back end decide whether an order is stored, its reply lost or the look-up broken, and
 * tests flip them between two presses. The count of stored items then shows whether an order went
 * out twice.
 */
import { beforeEach, expect, test } from 'vitest'
import { connect } from '../ports'
import {
  AjaxJClientRequestError,
  AppError,
  createAbortError,
  isAbortError,
  NetworkRequestError,
  UnauthorizedRequestError,
} from './errors'
import { readServerClock } from '../transport/serverClock'
import { createOnce, unlessDone, warnsThat } from './lostReply'
import { accept } from './refusals'

test('only an unanswered change that is found made is forgiven', async () => {
  const lost = new NetworkRequestError()
  const found = unlessDone(async () => 'made')
  expect(await found(lost)).toBe('made')
  for (const answer of [new AppError(), createAbortError(), new UnauthorizedRequestError()])
    await expect(found(answer)).rejects.toBe(answer)
  // `accept` marks the empty reply as unclear, so the look-up may stand in for it. `order: false`
  // and an error code are plain refusals and stay errors, even though this look-up would answer
  // "made".
  const accepted = (reply: { order?: string | false; error?: { code: string } }) =>
    accept(Promise.resolve(reply), 'order')
  expect(await accepted({}).catch(found)).toBe('made')
  for (const reply of [{ order: false as const }, { error: { code: 'LIMIT' } }])
    await expect(accepted(reply).catch(found)).rejects.toThrow(AppError)
  // A look-up that finds nothing, or fails itself, leaves the first error in place.
  await expect(unlessDone(async () => false)(lost)).rejects.toBe(lost)
  await expect(unlessDone(() => Promise.reject(new Error()))(lost)).rejects.toBe(lost)
})

test('the customer is warned of what may have gone through, not of what the older panel has refused', () => {
  const warn = warnsThat(() => 'perhaps')
  const answer = (body: object) => new AjaxJClientRequestError({ body })
  // A code alone is a refusal and is rethrown as it came; with an identifier beside it the same
  // code means a fault, which leaves the outcome open.
  expect(() => warn(answer({ error_code: 5 }))).toThrow(AjaxJClientRequestError)
  for (const error of [new NetworkRequestError(), answer({ error_code: 5, error_identifier: 'a fault' })])
    expect(() => warn(error)).toThrow('perhaps')
})

const [hour, now] = [3_600_000, Date.now()]
const iso = (time: number) => new Date(time).toISOString()

function start(known?: () => { id: string }[], tellsEarlier?: boolean) {
  const backend = {
    items: [{ id: 'old', name: 'web', created_at: iso(now - hour) }],
    takesOrders: true,
    losesReply: true,
    isDown: false,
    emptyReplies: 0,
    lookUps: 0,
  }
  const send = createOnce({
    tellsEarlier,
    async create(name: string) {
      // With `known` given the new record gets an empty date, so its id has to prove it new.
      if (backend.takesOrders)
        backend.items.push({ id: `new${backend.items.length}`, name, created_at: known ? '' : iso(Date.now()) })
      // Thrown after the push: the order is stored although its sender sees a failure.
      if (backend.losesReply) throw new NetworkRequestError()
      return backend.items.at(-1)!
    },
    async findNamesakes(name) {
      backend.lookUps++
      if (backend.isDown) throw new NetworkRequestError()
      if (backend.emptyReplies-- > 0) return []
      return backend.items.filter((item) => item.name === name)
    },
    known,
  })
  return { backend, send }
}

beforeEach(() => readServerClock(new Headers({ date: new Date().toUTCString() })))

test('an order waits for no look-up', async () => {
  const { backend, send } = start()
  backend.losesReply = false
  expect((await send('web')).created.id).toBe('new1')
  expect(backend.lookUps).toBe(0)
})

test.each([
  ['the time', undefined],
  ['the screen', () => [{ id: 'old' }]],
])('an order whose reply is lost is found by its name, and %s tells it from an older one', async (_, known) => {
  expect((await start(known).send('web')).created.id).toBe('new1')
  const { backend, send } = start(known)
  backend.takesOrders = false
  await expect(send('web')).rejects.toThrow(NetworkRequestError)
  // The first attempt stored nothing, so the look-ups before the second find just `old`, and the
  // order is sent for real.
  Object.assign(backend, { takesOrders: true, losesReply: false })
  expect((await send('web')).created.id).toBe('new1')
})

test('nothing is ordered again until the fate of the first order is known, under whatever name', async () => {
  const { backend, send } = start(undefined, false)
  backend.isDown = true
  await expect(send('web')).rejects.toThrow('мог быть принят')
  // This press fails in the look-up, before `create` is reached; otherwise a third item would be
  // stored.
  await expect(send('web')).rejects.toThrow('мог быть принят')
  backend.isDown = false
  expect(await send('other')).toMatchObject({ created: { id: 'new1' }, request: 'web' })
  expect(backend.items).toHaveLength(2)
})

test('an empty reply to the look-up before the next attempt orders nothing twice', async () => {
  const { backend, send } = start()
  // The first empty list answers the look-up right after the loss, the second the first look of
  // the next press. That press looks once more and finds `new1`.
  backend.emptyReplies = 2
  await expect(send('web')).rejects.toThrow(NetworkRequestError)
  expect((await send('web')).created.id).toBe('new1')
  expect(backend.items).toHaveLength(2)
})

test('who has changed the form since is told that the earlier order went through, and orders both by another press', async () => {
  const { backend, send } = start()
  backend.isDown = true
  await expect(send('web')).rejects.toThrow()
  Object.assign(backend, { isDown: false, losesReply: false })
  await expect(send('other')).rejects.toThrow('Предыдущий заказ принят')
  expect(backend.items).toHaveLength(2)
  // The refusal above has emptied the list of unanswered orders, so this press goes straight to
  // `create`.
  expect((await send('other')).created.name).toBe('other')
})

test('nothing is ordered for the account that the customer has switched to meanwhile', async () => {
  const { backend, send } = start()
  Object.assign(backend, { isDown: true, takesOrders: false })
  await expect(send('web')).rejects.toThrow()
  Object.assign(backend, { isDown: false, takesOrders: true })
  const listeners: (() => void)[] = []
  connect({ onCustomerLeft: (listener) => (listeners.push(listener), () => {}) })
  const sent = send('web').catch(isAbortError)
  // `send` has registered its listener before it returns, and one microtask is too short for the
  // look-up to end. The switch therefore falls in the middle of it.
  await Promise.resolve()
  listeners.forEach((tell) => tell())
  expect(await sent).toBe(true)
  expect(backend.items).toHaveLength(1)
})
