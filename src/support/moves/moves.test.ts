import { expect, test } from 'vitest'
import { isAbortError } from '@/core/errors/errors'
import { fakeBackend } from '@/session/fakeBackend'
import { CreateSitemoveTaskError, fieldMessages } from './refusals'
import { validateDomains, validatePort } from './rules'
import { useSitemoveStore } from './sitemoveStore'

test.each([
  ['пример.рф', true],
  ['example.com/', true],
  ['xn--e1afmkfd.xn--p1ai', true],
  ['xn--mnchen-3ya.de', true],
  ['-a.com', false],
  ['Ёж.рф', false],
  [`a.${'b'.repeat(16)}`, false],
])('domain %s', (name, fits) => expect(validateDomains([name]) === true).toBe(fits))

test('ports', () =>
  expect(['0', '1', '65535', '65536', '21a', ' 21'].filter((port) => validatePort(port) === true)).toEqual([
    '1',
    '65535',
  ]))

test.each<[ConstructorParameters<typeof CreateSitemoveTaskError>[0], object]>([
  [
    { code: 'CONNECTION_ERROR', connection_error: { field: ['login', 'port', 'password'] } },
    { login: 'Неверный логин', password: 'Неверный пароль' },
  ],
  [
    { code: 'DOMAIN_BUSY', domain_busy: { domain: ['a.ru', 'b.ru'] } },
    { domains: 'Домены a.ru, b.ru уже существуют в системе' },
  ],
  [
    { code: 'DOMAIN_BLACKLISTED', domain_blacklisted: { domain: ['a.ru'] } },
    { domains: 'Перенос домена a.ru невозможен' },
  ],
  [undefined, {}],
])('refusal %j', (refusal, messages) => expect(fieldMessages(new CreateSitemoveTaskError(refusal))).toEqual(messages))

test('the load of an earlier session is neither joined nor applied', async () => {
  const path = '/v1/site-protected/sitemove/task'
  let arrive = (_answer: unknown) => {}
  const backend = await fakeBackend({ [path]: () => new Promise((resolve) => (arrive = resolve)) })
  const store = useSitemoveStore()
  const earlier = store.loadTaskList().catch(isAbortError)
  await expect.poll(() => backend.count(path)).toBe(1)

  store.reset()
  backend.answers[path] = { task: [{ id: '17' }] }
  const later = store.loadTaskList()
  arrive({ task: [{ id: 1 }] })
  await later
  expect(await earlier).toBe(true)
  expect(store.taskList).toMatchObject([{ id: 17, status: 'process', ticket_id: 0 }])
})
