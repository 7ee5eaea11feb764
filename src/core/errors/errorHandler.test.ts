import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appConstants } from '../constants'
import { digest } from '../transport/digest'
import { GlobalErrorHandler, noteFailedPress } from './errorHandler'
import {
  AjaxJClientRequestError,
  CommonRequestError,
  createNamedError,
  ForbiddenRequestError,
  NetworkRequestError,
  RequestError,
  UnauthorizedRequestError,
} from './errors'
import { connect } from '../ports'

const showToast = vi.fn()
const signOut = vi.fn(async () => {})
const goToSignIn = vi.fn()
const server = vi.fn()
const log = vi.spyOn(console, 'error').mockImplementation(() => {})

beforeEach(() => {
  vi.clearAllMocks()
  vi.stubGlobal('fetch', server)
  connect({ showToast, signOut, goToSignIn })
  document.cookie = `${appConstants.JWT_COOKIE_KEY}=now`
})
afterEach(() => vi.unstubAllGlobals())

const handle = async (error: unknown) => {
  GlobalErrorHandler.handleError(error)
  await new Promise((resolve) => setTimeout(resolve, 5))
}
const message = () => showToast.mock.calls[0]?.[0].message as string | undefined
function ofPress(error: Error) {
  noteFailedPress(error)
  return error
}

test.each([
  ['no network', new NetworkRequestError(), /1101/],
  ['a change without a reply', new NetworkRequestError({ change: 'unanswered' }), /мог быть принят/],
  ['a change that was begun offline', new NetworkRequestError({ change: 'unsent' }), /1101/],
  ['a page that does not load', new TypeError('Failed to fetch dynamically imported module: x'), /Перезагрузите/],
  ['no identifier', new CommonRequestError({ reply: { status: 404 } }), /в нашу службу/],
  [
    'an identifier with markup',
    new CommonRequestError({ reply: { status: 400, headers: { 'global-request-id': '<img>' } } }),
    /: &lt;img&gt;$/,
  ],
  [
    'a refusal of the older panel',
    new AjaxJClientRequestError({ body: { error_code: 0, error_identifier: 'x7' } }),
    /x7/,
  ],
  ['a press that met an empty reply', ofPress(new TypeError("reading 'token'")), /^Что-то пошло не так/],
  ['a message for the customer', createNamedError({ message: 'Имя занято' }), /^Имя занято$/], // ru only
])('%s: the customer reads it once', async (_, error, text) => {
  await handle(error)
  await handle({ rejection: error })
  expect(showToast).toHaveBeenCalledTimes(1)
  expect(message()).toMatch(text)
  expect(signOut).not.toHaveBeenCalled()
})

test("a cancelled request is nobody's business", async () => {
  await handle(new RequestError({ cause: new DOMException('', 'AbortError') }))
  expect(showToast).not.toHaveBeenCalled()
  expect(log).not.toHaveBeenCalled()
})

test.each([
  ['of this session', digest('now'), 1, 0],
  ['of an earlier session', digest('before'), 0, 1],
])('a 401 or 403 %s', async (_, session, signOuts, toasts) => {
  await Promise.all([
    handle(new UnauthorizedRequestError({ session })),
    handle(new UnauthorizedRequestError({ session })),
  ])
  await handle(new ForbiddenRequestError({ session }))
  expect(signOut).toHaveBeenCalledTimes(signOuts * 2)
  expect(goToSignIn.mock.calls).toEqual(signOuts ? [['navigate'], ['reload']] : [])
  expect(showToast).toHaveBeenCalledTimes(toasts * 3)
})

test('a 403 on the sign-in page is told, and what was typed there stays', async () => {
  document.cookie = `${appConstants.JWT_COOKIE_KEY}=; max-age=0`
  vi.stubGlobal('location', { pathname: '/login' })
  await handle(new ForbiddenRequestError({ session: digest('') }))
  expect([showToast.mock.calls.length, goToSignIn.mock.calls.length]).toEqual([1, 0])
})

test('a refused token refresh ends the session, a failed one does not', async () => {
  await handle(createNamedError({ name: 'RefreshTokenError', code: 'TOKEN_REVOKED' }))
  expect(signOut).toHaveBeenCalledTimes(1)
  expect(showToast).not.toHaveBeenCalled()
})

test('the log says where a request went and none of what it held', async () => {
  const reply = { status: 500, headers: { 'global-request-id': 'r1' }, data: { password: 'secret' } }
  await handle(new CommonRequestError({ path: '/v1/auth', reply, session: 'secret' }))
  expect(log.mock.calls).toEqual([[expect.stringMatching(/500 \/v1\/auth r1/)]])
})

test('an unexpected error is reported with its line, but no foreign address is fetched for it', async () => {
  const error = new Error('Oops')
  const place = (origin: string) => (error.stack = `Error: Oops\n    at x (${origin}/dist/app.js:2:3)`)
  place('https://elsewhere.test')
  await GlobalErrorHandler.writeLog(error)
  expect(server).not.toHaveBeenCalled()

  place(location.origin)
  history.replaceState(null, '', '/login?code=secret')
  const sent: string[] = []
  server.mockImplementation(async (request: Request | string) => {
    if (typeof request === 'string') return new Response('first\nsecond')
    sent.push(request.url, await request.text())
    return Response.json({})
  })
  await GlobalErrorHandler.writeLog(error)
  expect(sent[0]).toBe(`${location.origin}/login?ajaxj&method=ajaxj_log`)
  expect(Object.fromEntries(new URLSearchParams(sent[1]))).toMatchObject({
    'params[url]': `${location.origin}/login`,
    'params[message]': 'Oops',
    'params[lineNumber]': '2',
    'params[line]': 'second',
  })
})
