// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setApiClientConfig } from './apiSettings'
import type { CacheBackend } from './cacheBackends'
import { isAbortError } from '../errors/errors'
import { spareOptions } from './requestPresets'
import { clearApiCache, clearApiMemoryCache } from './responseCache'
import { createRequestTransport } from './transport'

type Answer = (request: Request) => Response | Promise<Response>
const server = vi.fn<Answer>()
const json = (data: unknown, init?: ResponseInit) => Response.json(data, init)
/**
 * Real time in which pending promise chains run on: a call passes several awaits before its
 * request leaves, and background requests are awaited by nobody.
 */
const tick = (ms = 5) => new Promise((resolve) => setTimeout(resolve, ms))

/** An answer that waits until the test gives it. */
function held() {
  // A promise runs its executor at once, so `give` is set by the time it is returned.
  let give!: (data: unknown) => void
  const answer = new Promise<Response>((resolve) => (give = (data) => resolve(json(data))))
  // Serves one request only. Several held answers go out in the order in which they were made.
  server.mockReturnValueOnce(answer)
  return give
}

/** Outlives the page, as the browser's store does. */
const entries = new Map<string, string>()
const customCache: CacheBackend = {
  get: async (key) => entries.get(key) ?? null,
  set: async (key, text) => void entries.set(key, text),
  remove: async (key) => void entries.delete(key),
  clear: async () => entries.clear(),
  keys: async () => [...entries.keys()],
}

const request = createRequestTransport()
/**
 * Read anew for each call, so a test changes the session by assigning another value.
 */
let token = 'a'

beforeEach(async () => {
  vi.stubGlobal('location', new URL('https://panel.test'))
  // The mock knows nothing of signals, so this adds what the real `fetch` does with them: an abort
  // rejects with the signal's reason, even while an answer is held.
  vi.stubGlobal('fetch', (input: Request) => {
    // A signal that is already aborted fires no further event, so the listener below would wait
    // for ever.
    if (input.signal.aborted) return Promise.reject(input.signal.reason)
    const cut = new Promise<never>((_, reject) =>
      input.signal.addEventListener('abort', () => reject(input.signal.reason)),
    )
    return Promise.race([server(input), cut])
  })
  token = 'a'
  setApiClientConfig({
    apiOrigin: 'https://api.test',
    customCache,
    defaultRequestConfig: async () => ({ headers: { Authorization: `Bearer ${token}` }, session: token }),
  })
  // After the settings, which name the store that is to be emptied. Kept replies and running
  // requests live in modules and would otherwise pass from test to test.
  await clearApiCache()
  // Also drops answers that were queued for one request and never fetched.
  server.mockReset()
})
afterEach(() => vi.unstubAllGlobals())

test('identical GETs share one request, each caller with its own copy and its own way out', async () => {
  const answer = held()
  const [one, two] = [new AbortController(), new AbortController()]
  const first = request('/v1/a', undefined, { signal: one.signal })
  const second = request('/v1/a', undefined, { signal: two.signal })
  const third = request('/v1/a')
  // All three must have joined before one leaves: the count of callers then goes from 3 to 2, and
  // the request lives on.
  await tick()
  one.abort()
  expect(isAbortError(await first.catch((error: unknown) => error))).toBe(true)
  answer({ list: [1] })
  const copies = (await Promise.all([second, third])) as { list: number[] }[]
  // A shared reply is cloned for each caller, so this change must not show in the other copy.
  copies[0]!.list.push(2)
  expect(copies[1]).toEqual({ list: [1] })
  expect(server).toHaveBeenCalledTimes(1)
})

test('a request that everybody left is cancelled, and the next one is a new one', async () => {
  // What it returns is left unused: this request gets no answer and can end only by being
  // cancelled.
  held()
  const leaving = new AbortController()
  // `isAbortError` as the catch handler turns the rejection into `true` or `false`.
  const left = request('/v1/a', undefined, { signal: leaving.signal }).catch(isAbortError)
  await tick()
  leaving.abort()
  expect(await left).toBe(true)
  expect(server.mock.calls[0]![0].signal.aborted).toBe(true)
  // The cancelled request was taken off the list of running ones, so the next call sends its own
  // and gets this answer.
  server.mockResolvedValueOnce(json({ new: true }))
  expect(await request('/v1/a')).toEqual({ new: true })
})

test('a kept reply answers at once, until the server says something else', async () => {
  // The count includes the running call: the first reply is version 1. The second call gets the
  // kept 1 while its background request fetches 2; they differ, so the entry is dropped and the
  // third call fetches 3.
  server.mockImplementation(() => json({ version: server.mock.calls.length }))
  const version = () => request('/v1/a') as Promise<{ version: number }>
  const first = await version()
  first.version = 100 // what a caller does to its copy stays with it
  expect(await version()).toEqual({ version: 1 })
  await tick() // the background request found a difference
  expect(await version()).toEqual({ version: 3 })
  clearApiMemoryCache()
  expect(await version()).toEqual({ version: 3 }) // from the browser's store
})

// With `Authorization: null` the header is gone from the key as well, and only `session` still
// tells "a" from "b".
test.each([
  ['its token', {}],
  ['a cookie, as the older panel does', { headers: { Authorization: null } }],
])('a kept reply is not given to another session that is known by %s', async (_, options) => {
  server.mockImplementation(() => json(token))
  await request('/v1/a', undefined, options)
  token = 'b'
  expect(await request('/v1/a', undefined, options)).toBe('b')
})

test('an overtaken request is not joined, and its reply does not replace the newer one', async () => {
  // Answers go out in this order: the first call gets `old`, the second `fresh`, and the third
  // falls through to the implementation below.
  const [old, fresh] = [held(), held()]
  server.mockImplementation(() => json('new'))
  const calls = [request('/v1/balance', undefined, { disableCache: true })]
  await tick()
  // `share: false` strikes the first request off the running ones and doesn't enter its own, so
  // the third call finds none to join.
  calls.push(request('/v1/balance', undefined, { disableCache: true, share: false }))
  await tick()
  calls.push(request('/v1/balance'))
  fresh('new')
  await tick()
  // Comes last but belongs to the call with the lowest number. A newer call's reply is kept under
  // the same key, so this one goes to its caller only.
  old('old')
  expect(await Promise.all(calls)).toEqual(['old', 'new', 'new'])
  expect(await request('/v1/balance')).toBe('new')
})

test('what was asked for before a change is neither kept nor joined after it', async () => {
  const old = held()
  const slow = request('/v1/list')
  await tick()
  server.mockResolvedValueOnce(json({}))
  // A successful POST clears the cache, which also forgets the running requests; the list call
  // after it must send its own.
  await request('/v1/create', { name: 'x' }, { method: 'POST' })
  server.mockResolvedValueOnce(json(['x']))
  expect(await request('/v1/list')).toEqual(['x'])
  // Its caller still gets the empty list, but a clearing has happened since it was sent, so it
  // isn't kept. Otherwise the last call would answer `[]`.
  old([])
  await slow
  // For the background request that goes with a kept reply.
  server.mockResolvedValue(json(['x']))
  expect(await request('/v1/list')).toEqual(['x'])
})

test('nor is it joined after a change whose reply was lost', async () => {
  const old = held()
  const slow = request('/v1/list')
  await tick()
  server.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  // The POST isn't sent again, and its failure skips the clearing of the cache; only the running
  // requests are forgotten.
  await request('/v1/create', { name: 'x' }, { method: 'POST' }).catch(() => {})
  server.mockResolvedValueOnce(json(['x']))
  // `disableCache` passes over kept replies but would still join a running request. Joined to the
  // slow one, it would get `[]`.
  const lookUp = request('/v1/list', undefined, { disableCache: true })
  await tick()
  old([])
  expect(await Promise.all([slow, lookUp])).toEqual([[], ['x']])
})

// Replies are dropped by default after any call that doesn't count as a read, and only once it has
// succeeded. `invalidateCache: false` turns that off for a POST that only reads.
test.each([
  ['a change', { method: 'POST' }, json({}), true],
  ['a failed change', { method: 'POST' }, json({}, { status: 500 }), false],
  ['a read sent as POST', { method: 'POST', invalidateCache: false }, json({}), false],
])('%s: kept replies dropped?', async (_, options, answer, isDropped) => {
  server.mockResolvedValueOnce(json('old'))
  await request('/v1/a')
  server.mockResolvedValueOnce(answer)
  await request('/v1/b', {}, options).catch(() => {})
  server.mockResolvedValue(json('new'))
  // A kept "old" is returned at once, though the background request already gets "new".
  expect(await request('/v1/a')).toBe(isDropped ? 'new' : 'old')
})

test('refusals, secrets and files are kept nowhere', async () => {
  for (const [data, options] of [
    [{ error: { code: 'X' } }, {}],
    [{ secret: 'x' }, { clientCacheable: false }],
    [{ file: 'x' }, { responseType: 'blob' }],
  ] as const) {
    // Two different answers in a row: were the first one kept, the second call would give it back.
    server.mockResolvedValueOnce(json(data)).mockResolvedValueOnce(json('second'))
    await request('/v1/a', undefined, options)
    const second = await request('/v1/a', undefined, options)
    // A blob's text is the raw JSON with its quotation marks, hence `toContain` and not an exact
    // match.
    expect(second instanceof Blob ? await second.text() : second).toContain('second')
  }
})

test('labels: only their entries are dropped', async () => {
  // The count makes each answer unique, so an equal value proves that it was kept. Background
  // requests are off below, for they would see a difference and drop the entry.
  server.mockImplementation(({ url }) => json(url + server.mock.calls.length))
  const ask = (name: string) =>
    request(`/v1/${name}`, undefined, { extraCacheKey: name, backgroundInvalidateCache: false })
  const [a, b] = [await ask('a'), await ask('b')]
  // Nothing was kept under "c": a label without entries does no harm.
  await clearApiCache({ extraCacheKey: ['b', 'c'] })
  expect(await ask('a')).toBe(a)
  expect(await ask('b')).not.toBe(b)
})

test('an outdated store is emptied', async () => {
  server.mockImplementation(() => json(server.mock.calls.length))
  await request('/v1/a')
  clearApiMemoryCache()
  // The date lies a second ahead, so whatever has been stored up to now is older than it.
  setApiClientConfig({
    apiOrigin: 'https://api.test',
    customCache,
    cacheCompatibilityDate: new Date(Date.now() + 1000),
  })
  await request('/v1/a')
  expect(server).toHaveBeenCalledTimes(2)
})

test('what a reply has nothing for may come as null, and is absent', async () => {
  // Builds a new response for each use, since a body can be read only once.
  const reply = () =>
    json({ servers: null, total: 0, last: { id: null, points: [null, 1, { at: null }] }, error_code: null })
  server.mockImplementation(async () => reply())
  // Fields that are null vanish at any depth, but a null item of a list stays, so the others keep
  // their places. `error_code` stays too.
  expect(await request('/v1/a')).toEqual({ total: 0, last: { points: [null, 1, {}] }, error_code: null })
  expect(await request('/main?ajaxj&method=ajaxj_a')).toEqual(await reply().json()) // its nulls say something
})

test('a reading request is sent again after a failure of the way, a change never', async () => {
  const options = { retryDelay: 1 }
  server.mockImplementation(() => json({}, { status: 503 }))
  await expect(request('/v1/a', undefined, options)).rejects.toMatchObject({ status: 503 })
  // The first request and 3 repeats, the default for a GET.
  expect(server).toHaveBeenCalledTimes(4)
  // Here the status arrives and the body breaks off while it is read; that counts as a failure of
  // the way, too.
  const broken = new ReadableStream({ start: (stream) => stream.error(new TypeError('network error')) })
  server.mockReturnValueOnce(new Response(broken)).mockReturnValueOnce(json({ whole: true }))
  expect(await request('/v1/a', undefined, options)).toEqual({ whole: true })
  // `mockClear` sets the count back to zero, so the 1 below is the POST alone.
  server.mockClear().mockRejectedValue(new TypeError('Failed to fetch'))
  await expect(request('/v1/pay', {}, { ...options, method: 'POST' })).rejects.toMatchObject({ status: 1101 })
  expect(server).toHaveBeenCalledTimes(1)
})

test('an error knows whether a change may have been done: not one that was begun offline, and no reading', async () => {
  // `retry: 0` makes the first failure the final one.
  const failureOf = (options: Parameters<typeof request>[2]) =>
    request('/v1/a', {}, { retry: 0, ...options }).catch((error) => error)
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  expect(await failureOf({ method: 'POST' })).toMatchObject({ change: 'unanswered' })
  expect(await failureOf({ method: 'POST', reads: true })).toMatchObject({ change: undefined })
  // A 504 comes from a gateway that got no reply in time, so the change may have been done behind
  // it. The 500 below is the server's own answer and leaves no such doubt.
  server.mockImplementation(() => json({}, { status: 504 }))
  expect(await failureOf({ method: 'POST' })).toMatchObject({ change: 'unanswered' })
  server.mockImplementation(() => json({}, { status: 500 }))
  expect(await failureOf({ method: 'POST' })).toMatchObject({ change: undefined })
  // `fetch` fails just as before; only the device's state at the start tells that nothing was
  // sent.
  vi.stubGlobal('navigator', { onLine: false })
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  expect(await failureOf({ method: 'POST' })).toMatchObject({ change: 'unsent' })
})

test('a browser store that throws or never answers fails no call and holds none up', async () => {
  const hang = () => new Promise<never>(() => {})
  // Throws at once instead of returning a rejected promise, so a `.catch` on the result alone
  // wouldn't hold it.
  const fail = () => {
    throw new Error('broken')
  }
  // The POST in each round makes the transport clear the store as well, so reading, writing and
  // clearing all meet the trouble.
  for (const trouble of [fail, hang]) {
    const broken: CacheBackend = { get: trouble, set: trouble, remove: trouble, clear: trouble, keys: trouble }
    setApiClientConfig({ apiOrigin: 'https://api.test', customCache: broken })
    server.mockClear().mockImplementation(() => json({ created: true }))
    const started = Date.now()
    for (const name of ['a', 'b', 'c']) {
      await request(`/v1/${name}`)
      expect(await request('/v1/create', {}, { method: 'POST' })).toEqual({ created: true })
    }
    // 3 names with one GET and one POST each.
    expect(server).toHaveBeenCalledTimes(6)
    // Six calls share this second, so a store that hangs can't cost each of them a long wait.
    expect(Date.now() - started).toBeLessThan(1000)
  }
})

test("a call's own header replaces the default, whatever its letters", async () => {
  server.mockImplementation(async (sent) =>
    json({ url: sent.url, headers: [...sent.headers], body: await sent.json() }),
  )
  // The lower-case name must replace the default `Authorization`, not stand beside it, and a null
  // value sends no header.
  const headers = { authorization: 'own', 'x-none': null }
  // `Headers` lists its names sorted and in lower case, so the whole list can be compared.
  expect(await request('/v1/auth', { login: 'x' }, { method: 'post', headers })).toEqual({
    url: 'https://api.test/v1/auth',
    headers: [
      ['authorization', 'own'],
      ['content-type', 'application/json'],
    ],
    body: { login: 'x' },
  })
})

test.each([
  [401, 'UnauthorizedRequestError'],
  [403, 'ForbiddenRequestError'],
  [404, 'CommonRequestError'],
])('status %i fails as %s', async (status, name) => {
  server.mockResolvedValue(json({ code: 1 }, { status, headers: { 'Global-Request-Id': 'r1' } }))
  const error = await request('/v1/a?secret=1').catch((reason: unknown) => reason)
  // `path` is without the query, so `secret=1` doesn't get into it.
  expect(error).toMatchObject({ name, status, statusCode: status, data: { code: 1 }, path: '/v1/a', session: 'a' })
  expect((error as { headers: object }).headers).toMatchObject({ 'global-request-id': 'r1' })
})

// A body with `error_code` below 500 becomes the panel's own error, but a 404 keeps its meaning in
// spite of it.
test.each([
  [400, 'AjaxJClientRequestError'],
  [404, 'CommonRequestError'],
])('a reason of the older panel beside status %i fails as %s', async (status, name) => {
  server.mockResolvedValue(json({ error_code: 1 }, { status }))
  const panel = createRequestTransport({ isLegacyService: true })
  await expect(panel('/crontab?ajaxj', '', { method: 'POST' })).rejects.toMatchObject({ name })
})

// Only reads have a default time limit. `reads` makes a POST one of them, `invalidateCache: false`
// doesn't, and a file is exempt although it is fetched by GET.
test.each([
  ['a read', {}, 504],
  ['a read that travels as POST', { method: 'POST', reads: true }, 504],
  ['an order', { method: 'POST' }, 'waits'],
  ['a change that no cached reply shows', { method: 'POST', invalidateCache: false }, 'waits'],
  ['a download', { responseType: 'blob' }, 'waits'],
] as const)('a silent server: %s', async (_, options, outcome) => {
  vi.useFakeTimers()
  held()
  const answer = request('/v1/a', undefined, options).catch((error: { status: number }) => error.status)
  await vi.advanceTimersByTimeAsync(60_000)
  // `tick` needs the real clock again. A call that has failed by now wins the race; one still
  // waiting loses to the 5 ms.
  vi.useRealTimers()
  expect(await Promise.race([answer, tick().then(() => 'waits')])).toBe(outcome)
})

test('what a page can do without gets longer on a slow line, but not where one service alone is slow', async () => {
  vi.useFakeTimers()
  const answerIn = async (...delays: number[]) => {
    for (const delay of delays) {
      const answer = held()
      // Without `disableCache`, a kept reply would answer and there would be no delay to measure.
      const reply = request('/v1/a', undefined, { disableCache: true })
      await vi.advanceTimersByTimeAsync(delay)
      answer({})
      await reply
    }
    return spareOptions().timeout
  }
  // The second series runs after the first and builds on what it left: one slow answer leaves the
  // limit at 5 seconds, five in a row raise it to 12. A single quick one then brings it back.
  expect([await answerIn(100, 9_000), await answerIn(6_000, 6_000, 7_000, 6_000, 6_000)]).toEqual([5_000, 12_000])
  expect(await answerIn(100)).toBe(5_000)
  vi.useRealTimers()
})

test('who gives up on a shared request early takes nothing from the others', async () => {
  const answer = held()
  // The limit of 5 ms aborts only the first caller's own signal. The count of callers goes from 2
  // to 1, so the request isn't cancelled.
  const [impatient, patient] = [request('/v1/a', undefined, { timeout: 5 }), request('/v1/a')]
  await expect(impatient).rejects.toMatchObject({ status: 504 })
  answer({ late: true })
  expect(await patient).toEqual({ late: true })
})

// The body decides, not the type it claims: `true` sent as HTML is parsed, while a page of real
// HTML fails. White space alone gives `undefined`, and `refusesEmpty` turns an empty object into a
// failure.
test.each([
  ['a maintenance page', '<html>Back soon</html>', 'text/html', {}, 'fails'],
  ['a file that nobody asked for', 'PK', 'application/zip', {}, 'fails'],
  ['JSON that calls itself a page', 'true', 'text/html', {}, true],
  ['nothing', '\n', 'text/html', {}, undefined],
  ['nothing for a look-up', '{ }', 'application/json', { refusesEmpty: true }, 'fails'],
  ['a text that was asked for', '<ok/>', 'text/xml', { responseType: 'text' }, '<ok/>'],
] as const)('status 200 with %s', async (_, body, type, options, outcome) => {
  server.mockResolvedValue(new Response(body, { headers: { 'content-type': type } }))
  // A POST is sent once and its reply isn't kept, so the single body is read only once.
  expect(await request('/v1/a', {}, { method: 'POST', ...options }).catch(() => 'fails')).toBe(outcome)
})

test('a cancelled call is not answered from the cache', async () => {
  server.mockImplementation(() => json({ kept: true }))
  await request('/v1/a')
  const leaving = new AbortController()
  const left = request('/v1/a', undefined, { signal: leaving.signal })
  // Aborted while the call is still looking for a kept reply. There is one, so the check after the
  // look-up has to refuse it.
  leaving.abort()
  expect(await left.catch(isAbortError)).toBe(true)
})

// A secret counts at any depth, and a number such as 1234 counts as filled. In the last row `true`
// and the empty text give nothing away, `passwordChangedAt` is a moment, and `total_tokens`
// doesn't end in "token".
test.each([
  [{ bucket: [{ access: { secret_key: 'x' } }] }, false],
  [{ database: { dbPassword: 1234 } }, false],
  [{ certificate: { privateKey: 'x' } }, false],
  [{ has_password: true, password: '', passwordChangedAt: '2026-01-01', total_tokens: 5 }, true],
])('%j outlives the page: %s', async (data, isStored) => {
  server.mockResolvedValueOnce(json({ earlier: true })).mockResolvedValueOnce(json(data))
  await request('/v1/a')
  // `disableCache` passes over the earlier reply, yet the new one is still kept.
  await request('/v1/a', undefined, { disableCache: true })
  // With a secret the store is empty: the earlier reply, which was harmless, must be gone as well,
  // or it would come back after a reload.
  expect([...entries.values()].map((text) => JSON.parse(text).data)).toEqual(isStored ? [data] : [])
  // The queued answers are used up and background requests are off, so this comes from memory,
  // where secrets may stay while the page lives.
  expect(await request('/v1/a', undefined, { backgroundInvalidateCache: false })).toEqual(data)
})
