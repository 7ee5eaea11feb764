import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setNativeBridge, type NativeBridge } from '@/core/native/native'
import { useAuthStore } from './auth'
import { fakeBackend } from './fakeBackend'
import { usePasskeyStore, useTwofaStore } from './protection'
import { useWebAuthn } from './webAuthn'

let backend: Awaited<ReturnType<typeof fakeBackend>>
beforeEach(async () => {
  backend = await fakeBackend({ '/v1/2fa/methods': { method: [{ name: 'sms', enabled: true }] } })
})
afterEach(() => {
  setNativeBridge(undefined)
  vi.useRealTimers()
})

test('the methods are asked for once in five hours, again after a failure, and end with the session', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const store = useTwofaStore()
  const asked = () => backend.count('/v1/2fa/methods')
  const { '/v1/2fa/methods': answer } = backend.answers
  backend.answers['/v1/2fa/methods'] = () => new Response('', { status: 400 })
  await expect(store.loadMethods()).rejects.toThrow()
  backend.answers['/v1/2fa/methods'] = answer

  await Promise.all([store.loadMethods(), store.loadMethods()])
  vi.advanceTimersByTime(4.9 * 3_600_000)
  await store.loadMethods()
  expect([asked(), store.methods]).toEqual([2, [{ name: 'sms', available: false, enabled: true }]])
  vi.advanceTimersByTime(0.2 * 3_600_000)
  await store.loadMethods()
  expect(asked()).toBe(3)

  backend.answers['/v1/2fa/methods'] = {}
  store.clearMethodsCache()
  await expect(store.loadMethods(), 'nothing says that the protection is off').rejects.toThrow()
  expect(store.methods).toHaveLength(1)
  backend.answers['/v1/2fa/methods'] = answer

  store.clearMethodsCache()
  const late = store.loadMethods().catch(() => {})
  await useAuthStore().logout(false)
  await late
  expect(store.methods).toEqual([])
})

test('a passkey goes only when the back end says so, and then also if the list does not load again', async () => {
  const store = usePasskeyStore()
  backend.answers['/v1/auth/passkey'] = { passkey: [{ id: 'a' }] }
  await store.loadPasskeys()
  backend.answers['/v1/auth/passkey'] = () => new Response('', { status: 400 })

  const error = { code: 'AUTH_VERIFICATION_REQUIRED', auth_verification_required_name: { name: ['password'] } }
  backend.answers['/v1/auth/passkey/a'] = { error }
  await expect(store.removePasskey({ id: 'a' })).rejects.toMatchObject({ methods: ['password'] })
  backend.answers['/v1/auth/passkey/a'] = {}
  await expect(store.removePasskey({ id: 'a' })).rejects.toThrow()
  expect(store.passkeys).toHaveLength(1)

  backend.answers['/v1/auth/passkey/a'] = { success: true }
  await store.removePasskey({ id: 'a' })
  expect(store.passkeys).toEqual([])
})

test('after a lost reply an empty list proves that the only passkey is gone, but not one of two', async () => {
  const store = usePasskeyStore()
  backend.answers['/v1/auth/passkey/a'] = () => new Response('', { status: 500 })
  for (const [known, result] of [
    [[{ id: 'a' }, { id: 'b' }], 'DoubtError'],
    [[{ id: 'a' }], true],
  ] as const) {
    backend.answers['/v1/auth/passkey'] = { passkey: known }
    await store.passkeyList.load()
    backend.answers['/v1/auth/passkey'] = {}
    expect(await store.removePasskey({ id: 'a' }).catch((error: Error) => error.name)).toBe(result)
  }
})

test.each([
  ['startRegistration', { code: 'CANCEL_ERROR' }, 'ERROR_PASSTHROUGH_SEE_CAUSE_PROPERTY'],
  ['startRegistration', { name: 'NotReadableError' }, 'ERROR_AUTHENTICATOR_PREVIOUSLY_REGISTERED'],
  ['startAuthentication', { code: 'DOM_ERROR', data: { name: 'UnknownError' } }, 'ERROR_AUTHENTICATOR_GENERAL_ERROR'],
  ['startAuthentication', { code: 'OTHER' }, 'OTHER'],
] as const)('%s on a phone fails as in a browser: %o', async (ceremony, failure, code) => {
  const fail = () => Promise.reject(failure)
  const webAuthn = { isSupported: async () => true, create: fail, get: fail }
  setNativeBridge({ platform: 'ios', webAuthn } as unknown as NativeBridge)
  await expect(useWebAuthn()[ceremony]({ optionsJSON: {} as never })).rejects.toMatchObject({ code })
})
