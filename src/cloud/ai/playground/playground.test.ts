import { afterEach, describe, expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { readCompletion } from './chatClient'
import {
  buildRequestMessages,
  keyOf,
  mergeListedChat,
  mergeMessages,
  newChat,
  newMessage,
  type ChatMessage,
  type ChatThread,
} from './chats'
import { completeValues, isParameterValid, type ListedParameter } from './parameters'
import { createPlaygroundPage } from './playgroundPage'
import { createResponseTracking } from './responseTracking'
import { streamCompletion } from './streamCompletion'

afterEach(() => vi.useRealTimers())

const answer = (id: string, own: Partial<ChatMessage> = {}) => ({
  ...newMessage(id, 'assistant', `a${id}`, ''),
  ...own,
})
const chatOf = (...messages: ChatMessage[]) => ({ ...newChat(), id: 'c', messages })

describe('a stream that arrives byte by byte', () => {
  const event = (data: object) => `data: ${JSON.stringify(data)}\n\n`
  const beginning = event({ choices: [{ delta: { content: 'Привет 🌍' } }] })
  function read(text: string) {
    const body = new ReadableStream({
      start(stream) {
        new TextEncoder().encode(text).forEach((byte) => stream.enqueue(Uint8Array.of(byte)))
        stream.close()
      },
    })
    vi.stubGlobal('fetch', async () => ({ ok: true, body }))
    const message = answer('1')
    const pieces = readCompletion({ key: 'k', idempotencyKey: 'i', body: {}, signal: new AbortController().signal })
    return { message, ended: streamCompletion(message, pieces, () => {}) }
  }

  test.each([
    ['0.0123', 0.0123],
    [-1, undefined],
    [null, undefined],
  ])('gives whole letters, and for the cost %s %s', async (cost_rub, costRubles) => {
    const { message, ended } = read(`${beginning}${event({ usage: { total_tokens: 3, cost_rub } })}data: [DONE]\n\n`)
    await ended
    expect(message).toMatchObject({ content: 'Привет 🌍', status: 'complete', totalTokens: 3 })
    expect(message.costRubles).toBe(costRubles)
  })

  test.each([
    [event({ error: { code: 'MODEL_NOT_ACTIVE' } }), 'Модель недоступна'],
    ['data: {"choices":[{"delta":{"content":"обо', 'что-то пошло не так'],
  ])('fails when it ends with %s', async (ending, text) => {
    const { message, ended } = read(beginning + ending)
    await expect(ended).rejects.toThrow(text)
    expect(message.content).toBe('Привет 🌍')
  })
})

test('the context is the instruction and the last ten exchanges that were answered', () => {
  const exchange = (index: number) => [
    newMessage(`${index}`, 'user', `q${index}`, ''),
    answer(`${index}`, { status: index === 11 ? 'error' : 'complete' }),
  ]
  const chat = chatOf(...Array.from({ length: 13 }, (_, index) => exchange(index)).flat())
  chat.settings.systemPrompt = ' brief '
  const sent = buildRequestMessages(chat, 'new').map(({ content }) => content)
  expect(sent).toEqual([
    'brief',
    ...[2, 3, 4, 5, 6, 7, 8, 9, 10, 12].flatMap((index) => [`q${index}`, `a${index}`]),
    'new',
  ])
})

test('valid values stay, others become the default, and what has none blocks nothing', () => {
  const numeric = (name: string, default_value?: string, min = 0, control: 'SLIDER' | 'NUMBER' = 'SLIDER') =>
    ({ name, control, numeric: { min, max: 2, default_value } }) as const
  const parameters: ListedParameter[] = [
    numeric('kept', '1'),
    numeric('wrong', '1'),
    numeric('zero'),
    numeric('least', undefined, 1),
    numeric('unset', undefined, 1, 'NUMBER'),
    { name: 'choice', control: 'SELECT', string: { option: [{ value: 'a' }] } },
  ]
  const values = completeValues(parameters, { kept: 2, wrong: 9, unlisted: 1 })
  expect(values).toEqual({ kept: 2, wrong: 1, zero: 0, least: 1 })
  expect(parameters.every((parameter) => isParameterValid(parameter, values))).toBe(true)
})

test('a stored value that the history leaves out is 0, or the empty text', () => {
  const chats: ChatThread[] = []
  const parameters = { cold: {}, warm: { number_value: '0.5' }, effort: {} }
  mergeListedChat(chats, { chat_id: 'c', settings: { parameters } })
  const numeric = { min: 0, max: 2, step: 0.1, default_value: 1 }
  const listed: ListedParameter[] = [
    { name: 'cold', control: 'SLIDER', numeric },
    { name: 'warm', control: 'SLIDER', numeric },
    { name: 'effort', control: 'SELECT', string: { default_value: 'high', option: [{}, { value: 'high' }] } },
  ]
  expect(completeValues(listed, chats[0].settings.parameters)).toEqual({ cold: 0, warm: 0.5, effort: '' })
})

test.each([
  ['an older page, in a chat that holds still older ones', '1 3 4', '2 3', '1 2 3 4'],
  ['a page of which the chat holds nothing', '1 4', '2 3', '1 2 3 4'],
  ['what another device has asked, also while a question is on its way', '1 4 6', '2 3 4 5', '1 2 3 4 5 6'],
])('%s keeps its place', (_, known, stored, merged) => {
  const answers = (ids: string) => ids.split(' ').map((id) => answer(id))
  const chat = chatOf(...answers(known))
  mergeMessages(chat, answers(stored), { before: keyOf(answer('4')) })
  expect(chat.messages.map(({ id }) => id).join(' ')).toBe(merged)
})

test.each<[Partial<ChatMessage>, Partial<ChatMessage>, string]>([
  [{ status: 'complete' }, { status: 'pending' }, 'a1'],
  [{ durationMilliseconds: 9 }, { durationMilliseconds: 5 }, 'a1'],
  [{ status: 'error' }, { status: 'pending' }, 'stored'],
  [{ status: 'error', isStopped: true }, { status: 'pending' }, 'a1'],
  [{ status: 'error', isStopped: true }, { status: 'complete' }, 'stored'],
])('an answer %o met by a stored one %o reads %s', (own, stored, content) => {
  const chat = chatOf(answer('1', own))
  mergeMessages(chat, [answer('1', { ...stored, content: 'stored' })])
  expect(chat.messages).toMatchObject([{ content }])
})

test('following backs off while the history is unavailable, and waits for a chat that it does not hold yet', async () => {
  const codes = ['UNAVAILABLE', 'UNAVAILABLE', 'UNAVAILABLE']
  const askedAt: number[] = []
  await fakeBackend({
    '/v1/llm-manager/playground/history/chats/c/responses/1'() {
      askedAt.push(Date.now())
      return { error: { code: codes.shift() ?? 'NOT_FOUND' } }
    },
  })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: 0 })
  const chat = chatOf(answer('1', { recoveryUntil: 10_000 }))
  createResponseTracking(
    createPlaygroundPage(() => true),
    () => {},
  ).follow(chat, ['1'])
  await vi.waitFor(
    async () => {
      if (vi.getTimerCount()) await vi.advanceTimersByTimeAsync(100)
      expect(chat.messages[0].status).toBe('error')
    },
    { interval: 1, timeout: 4000 },
  )
  const pauses = askedAt.slice(1, 5).map((time, index) => Math.floor((time - askedAt[index]) / 500) * 500)
  expect(pauses).toEqual([1000, 2000, 4000, 500])
  expect(askedAt.at(-1)).toBeGreaterThanOrEqual(9500)
})
