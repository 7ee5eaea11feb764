import { expect, test } from 'vitest'
import {
  AjaxJClientRequestError,
  AppError,
  CommonRequestError,
  createAbortError,
  ForbiddenRequestError,
  NetworkRequestError,
} from '../errors/errors'
import { accept, RefusalError } from '../errors/refusals'
import { attempt, outcomeOf, type Outcome } from './outcome'

const panelError = (body: object) => new AjaxJClientRequestError({ body })
const replied = (reply: { order?: object | false; error?: { code: string } }) =>
  accept(Promise.resolve(reply), 'order').catch((error: unknown) => error)

test.each<[Outcome, unknown]>([
  ['left', createAbortError()],
  ['left', new ForbiddenRequestError()],
  ['refused', new RefusalError('LIMIT')],
  ['refused', replied({ error: { code: 'LIMIT' } })],
  ['refused', replied({ order: false })],
  ['failed', new CommonRequestError({ statusCode: 422 })],
  ['failed', panelError({ error_code: 5 })],
  ['unknown', panelError({ error_code: 5, error_identifier: 'a fault' })],
  ['unknown', new CommonRequestError({ statusCode: 500 })],
  ['unknown', new NetworkRequestError()],
  ['failed', new NetworkRequestError({ change: 'unsent' })],
  ['unknown', replied({})],
])('%s: %s', async (outcome, error) => expect(outcomeOf(await error)).toBe(outcome))

test('a change of which only the reply was lost is told as done, and never as failed', async () => {
  const lost = () => Promise.reject(new NetworkRequestError())
  const refused = new RefusalError('LIMIT', {}, 'Нет места')
  const failure = 'Не удалось'
  expect(await attempt(lost, { done: async () => 'made', failure })).toBe('made')
  await expect(attempt(lost, { done: async () => false, failure })).rejects.toThrow('мог быть принят')
  await expect(attempt(lost, { done: lost, failure })).rejects.toThrow('мог быть принят')
  const unanswered = new NetworkRequestError({ change: 'unanswered' })
  await expect(attempt(() => Promise.reject(unanswered), { failure })).rejects.toBe(unanswered)
  await expect(attempt(lost, { doubt: 'Пароль мог измениться', failure })).rejects.toThrow('Пароль мог измениться')
  await expect(attempt(lost, { failure })).rejects.toMatchObject({ message: failure, isUnclear: true })
  await expect(attempt(() => Promise.reject(refused), { failure })).rejects.toBe(refused)
  await expect(attempt(() => Promise.reject(refused), { failure, hidesReason: true })).rejects.toThrow(failure)
  const turnedDown = () => Promise.reject(new CommonRequestError({ statusCode: 400 }))
  await expect(attempt(turnedDown, { done: async () => 'made', failure })).rejects.toThrow(new AppError(failure))
})
