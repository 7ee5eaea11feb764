import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appConstants } from '@/core/constants'
import { isAbortError } from '@/core/errors/errors'
import { connect } from '@/core/ports'
import { deleteCookie, sharedDomain, writeCookie } from '@/core/storage/cookies'
import { useTabStore } from '@/core/storage/tabs'
import { mergeApiClientConfig } from '@/core/transport/apiConfig'
import { getCacheBackend } from '@/core/transport/cacheBackends'
import { createServiceClient } from '@/core/transport/clients'
import { AuthEvent, useAuthStore } from './auth'
import { connectSession } from './connect'
import { fakeBackend } from './fakeBackend'

let backend: Awaited<ReturnType<typeof fakeBackend>>
let auth: ReturnType<typeof useAuthStore>

beforeEach(async () => {
  backend = await fakeBackend({})
  auth = useAuthStore()
  await auth.setToken('old')
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  connect({ confirmAccount: async () => {} })
})

const token = (payload: object) => `h.${btoa(JSON.stringify(payload))}.s`

function hearFromAnotherTab(event: AuthEvent) {
  const newValue = JSON.stringify({ value: JSON.stringify({ name: 'AuthService', data: event }) })
  window.dispatchEvent(new StorageEvent('storage', { key: 'TabService_sync', newValue }))
}

// First: the stores of other tests go on listening to the window, as further tabs would.
test('the tab in use follows another tab’s switch and sign-out, and stores no reply after it', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  expect(await useTabStore().currentTabIsMaster()).toBe(true)
  hearFromAnotherTab(AuthEvent.Switch)
  expect(reload).toHaveBeenCalled()

  backend.answers['/v1/list'] = () => hearFromAnotherTab(AuthEvent.Logout)
  await createServiceClient('/v1/list')
  expect(await getCacheBackend()!.keys()).toEqual([])

  vi.useFakeTimers()
  const leave = vi.spyOn(location, 'replace').mockReturnValue()
  hearFromAnotherTab(AuthEvent.Logout)
  await deleteCookie(appConstants.JWT_COOKIE_KEY, sharedDomain()) // in Firefox it may go after the message
  await vi.advanceTimersByTimeAsync(300)
  expect(leave).toHaveBeenCalled()
  leave.mockClear()
  hearFromAnotherTab(AuthEvent.Logout)
  await vi.advanceTimersByTimeAsync(0)
  expect(leave).toHaveBeenCalled()
})

test('whoever comes back to the page stays signed in', () => {
  const written = vi.spyOn(document, 'cookie', 'set')
  window.dispatchEvent(new Event('focus'))
  expect(written).toHaveBeenCalledWith(expect.stringMatching(/auth-token=old; path=\/; max-age=31536000/))
})

test('an account switch that is answered after the sign-out signs nobody in again', async () => {
  backend.answers['/v1/auth/switch'] = async () => {
    await auth.logout(false)
    return { token: 'new' }
  }
  await expect(auth.switchUser('second')).rejects.toSatisfy(isAbortError)
})

test('a sign-in stores the token and tells the page; a refusal changes nothing but where the code went', async () => {
  const events: AuthEvent[] = []
  auth.subscribe((event) => events.push(event))
  const onLeave = vi.fn()
  auth.subscribe([AuthEvent.Logout, AuthEvent.Switch], onLeave)

  backend.answers['/v1/auth'] = { error: 'CODE_REQUIRED_SMS', code_destination: '+7 900 ***-12-34' }
  await expect(auth.login(' User.Name ', ' Secret ')).rejects.toMatchObject({
    code: 'CODE_REQUIRED_SMS',
    message: auth.defaultLoginErrorMessage,
  })
  expect(backend.requests[0]!.body).toEqual({ login: 'user.name', password: ' Secret ', code: '', saveMe: false })
  expect(backend.requests[0]!.headers.get('authorization')).toBe('Bearer old')
  expect([auth.codeDestination, await auth.getToken(), events]).toEqual(['+7 900 ***-12-34', 'old', []])

  backend.answers['/v1/auth'] = { error: 'INCORRECT_CODE' }
  await expect(auth.login('user.name', 'Secret', false, '000000')).rejects.toThrow()
  expect(auth.codeDestination).toBe('+7 900 ***-12-34')
  backend.answers['/v1/auth'] = {}
  await expect(auth.login('user.name', 'Secret', false, '123456')).rejects.toMatchObject({ isUnclear: true })
  backend.answers['/v1/auth'] = { error: 'CODE_REQUIRED_EMAIL' }
  await expect(auth.login('other.name', 'Secret')).rejects.toThrow()
  expect(auth.codeDestination).toBe('')

  backend.answers['/v1/auth'] = { token: 'new' }
  await auth.login('user.name', 'Secret', false, '123456')
  expect([auth.codeDestination, await auth.getToken(), events]).toEqual(['', 'new', [AuthEvent.Login]])
  expect(onLeave).not.toHaveBeenCalled()

  backend.answers['/v1/auth'] = () => new Response('', { status: 429 })
  await expect(auth.login('user', 'x')).rejects.toMatchObject({ code: 'RATE_LIMITED' })

  const tell = vi.spyOn(console, 'error').mockReturnValue()
  backend.answers['/v1/auth'] = () => new Response('', { status: 403 })
  await expect(auth.login('user', 'x')).rejects.toThrow()
  expect(tell).toHaveBeenCalledWith(expect.stringContaining('signInToken'))
})

test('replies that ask for a fresh token at once share one refresh; later ones with the old token ask for none', async () => {
  backend.answers['/v1/auth/refresh'] = { token: 'new' }
  await Promise.all([auth.refreshToken('old'), auth.refreshToken('old'), auth.refreshToken()])
  expect(await auth.refreshToken('old')).toBe('new')
  expect(backend.count('/v1/auth/refresh')).toBe(1)
})

test.each([
  ['revoked', { error: 'TOKEN_REVOKED' }, undefined, 'TOKEN_REVOKED'],
  ['revoked by the refresh of another tab', { error: 'TOKEN_REVOKED' }, 'of the other tab', 'of the other tab'],
  ['revoked by a refresh whose answer is slow', { error: 'TOKEN_REVOKED' }, 'late', 'late', 5000],
  ['refreshed after the customer has signed in anew', { token: 'late' }, 'of the new session', 'of the new session'],
  ['not refreshed for an error of the server', { error: 'INTERNAL_ERROR' }, undefined, 'old'],
  ['not refreshed for lack of a connection', () => Promise.reject(new TypeError('Failed to fetch')), undefined, 'old'],
  ['not refreshed by an empty reply', () => new Response(''), undefined, 'old'],
])('a token %s', async (_, reply, meanwhile, outcome, after = 0) => {
  vi.useFakeTimers()
  backend.answers['/v1/auth/refresh'] = async () => {
    if (after) setTimeout(() => auth.setToken(meanwhile!), after)
    else if (meanwhile) await auth.setToken(meanwhile)
    return typeof reply === 'function' ? reply() : reply
  }
  const result = auth.refreshToken().catch((error) => error.code)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await result).toBe(outcome)
  expect(await auth.getToken()).toBe(meanwhile ?? 'old')
})

test('signing out reaches every store, even when one fails, and needs no server when told so', async () => {
  const failures = vi.fn()
  process.on('unhandledRejection', failures)
  auth.subscribe(AuthEvent.Logout, () => {
    throw new Error('broken')
  })
  const reset = vi.fn()
  auth.subscribe(AuthEvent.Logout, reset)

  backend.answers['/v1/auth/logout'] = () => new Response('', { status: 500 })
  await expect(auth.logout()).rejects.toThrow()
  expect([await auth.isAuthorized(), reset.mock.calls.length]).toEqual([true, 0])

  await auth.logout(false)
  expect([await auth.isAuthorized(), reset.mock.calls.length]).toEqual([false, 1])
  await vi.waitFor(() => expect(failures).toHaveBeenCalledOnce()) // the global handler hears of it
  process.off('unhandledRejection', failures)
})

test('staff on a customer account are recognised by their token', async () => {
  for (const [text, isStaff] of [
    [token({ employeeId: '17' }), true],
    [token({ employeeId: '' }), false],
    ['damaged', false],
  ] as const) {
    await auth.setToken(text)
    expect(await auth.isStaffLogin()).toBe(isStaff)
  }
})

test.each([
  ['a sign-in by passkey', () => auth.syncLogin()],
  ['a switch', () => auth.notifyAboutSwitch()],
  ['a sign-out', () => auth.logout(false)],
])('%s drops every kept reply', async (_, happen) => {
  await createServiceClient('/v1/list')
  await happen()
  await auth.setToken('old') // so that the same reply would fit
  await createServiceClient('/v1/list', { backgroundInvalidateCache: false })
  expect(backend.count('/v1/list')).toBe(2)
})

test("a sign-out ends only when the browser's store is empty: a page load may follow", async () => {
  let isEmpty = false
  const clear = () => new Promise<void>((resolve) => setTimeout(() => resolve(void (isEmpty = true)), 20))
  mergeApiClientConfig({ customCache: { ...getCacheBackend()!, clear } })
  await auth.logout(false)
  expect(isEmpty).toBe(true)
})

test('a page sends nothing for an account that it does not show, and is loaded anew', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const writeElsewhere = (payload: object) =>
    writeCookie(appConstants.JWT_COOKIE_KEY, token(payload), 1, { domain: sharedDomain() })
  const change = () => createServiceClient('/v1/change', { method: 'POST' })
  connectSession()
  await auth.setToken(token({ customerLogin: 'first' }))
  await auth.setToken(token({ customerLogin: 'second' })) // its own switch
  await writeElsewhere({ customerLogin: 'second', refreshed: true })
  await change()
  expect([backend.count('/v1/change'), reload.mock.calls.length]).toEqual([1, 0])

  await writeElsewhere({ customerLogin: 'third' })
  void change()
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  expect(backend.count('/v1/change')).toBe(1)

  window.dispatchEvent(new Event('focus'))
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(reload).toHaveBeenCalledOnce()
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 10_000) // the customer has stayed, for an upload
  window.dispatchEvent(new Event('focus'))
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2))
})
