import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { clearApiCache } from '@/core/transport/apiConfig'
import { createServiceClient } from '@/core/transport/clients'
import { appConstants } from '@/core/constants'
import {
  deleteCookie,
  keepsCookie,
  readAllCookies,
  readCookie,
  sharedDomain,
  writeCookie,
} from '@/core/storage/cookies'
import { tokenRefresh } from '@/core/errors/errorHandler'
import { createAbortError, createNamedError, refreshTokenErrorName } from '@/core/errors/errors'
import { currentLocale } from '@/core/text/i18n'
import { ports } from '@/core/ports'
import { singleFlight } from '@/core/async/singleFlight'
import { clearStorage } from '@/core/storage/storage'
import { useTabStore } from '@/core/storage/tabs'
import {
  AuthServiceHttpClient,
  type AuthErrorStatus,
  type AuthResponse,
  type SwitchUserRequest,
} from '@/service-definitions/auth.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { settings } from '@/config'
import { describeLoginError, describeSwitchUserError, maintenanceMessage, mapLoginRequestError } from './authErrors'

/** Tabs with an older copy of the panel know the same numbers: new ones go to the end. */
export enum AuthEvent {
  Login,
  Logout,
  Switch,
  RefreshToken,
}

const channel = 'AuthService'
/** Sent to the other tabs before the sign-out, if the session has ended by itself. */
const expiryChannel = 'AuthService.expired'
const cookie = appConstants.JWT_COOKIE_KEY
const is = (status: AuthErrorStatus) => (code: unknown) => code === status

/** Read, not verified: only the back end can tell whether a token is genuine. */
export function payloadOf(token: string): { employeeId?: unknown; customerLogin?: string } {
  try {
    return JSON.parse(atob(token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/'))) ?? {}
  } catch {
    return {}
  }
}

const accountOf = (token = '') => payloadOf(token).customerLogin

/** Who is signed in. The session is one token in a cookie, which all tabs share; nothing here keeps a copy of it. */
export const useAuthStore = defineStore('auth', () => {
  const service = createServiceClient(AuthServiceHttpClient)
  const tabs = useTabStore()
  const listeners = new Set<(event: AuthEvent) => void>()
  const codeDestination = ref('')
  const defaultLoginErrorMessage = computed(maintenanceMessage)

  const getToken = () => readCookie(cookie)
  const isAuthorized = async () => (await getToken()) !== ''
  const isStaffLogin = async () => Boolean(payloadOf(await getToken()).employeeId)

  /** Whose data this page holds. The cookie can say otherwise: other tabs and the provider's other sites write it too. */
  let pageAccount = accountOf(readAllCookies().get(cookie))

  /** The same once its session has ended. */
  let lastAccount: string | undefined

  /** Whether this page shows a session that it has not ended itself. */
  let isSignedIn = readAllCookies().has(cookie)

  const attributes = { domain: sharedDomain(), secure: true, sameSite: 'Lax' } as const

  function setToken(token: string) {
    pageAccount = accountOf(token)
    isSignedIn = true
    return writeCookie(cookie, token, 365, attributes)
  }

  /** Safari forgets a cookie that a script has written after seven days, whatever its lifetime. */
  function prolongSession() {
    const token = readAllCookies().get(cookie)
    if (token) void writeCookie(cookie, token, 365, attributes)
  }
  prolongSession()

  let reloadedAt = -Infinity
  /** A second call would cut the first page load short. Who chose to stay, for an upload, is asked again later. */
  function loadAnew() {
    if (performance.now() - reloadedAt < 10_000) return
    location.reload()
    reloadedAt = performance.now()
  }

  /**
   * If the token is another account's, the page is loaded anew. The promise then never settles, so that nothing more is
   * sent.
   */
  async function confirmAccount(token: string) {
    const account = accountOf(token)
    pageAccount ??= account
    if (!account || account === pageAccount) return
    loadAnew()
    await new Promise(() => {})
  }

  /** After a session that has ended by itself the sign-in leads back to this page; after a sign-out it doesn't. */
  let hasExpired = false
  function leave() {
    if (hasExpired) ports.goToSignIn('reload')
    else location.replace('/login')
  }

  /** Another tab's message about its sign-in may arrive before the cookie. */
  async function findToken() {
    for (let tries = 0; tries < 20 && !(await isAuthorized()); tries++)
      await new Promise((retry) => setTimeout(retry, 100))
    return isAuthorized()
  }

  /** A tab that was sent to the sign-in from one of its pages goes back there. */
  async function enter() {
    if (!(await findToken())) return
    if (location.pathname === '/login' && new URLSearchParams(location.search).has('next')) void ports.navigate('/')
    else location.replace('/')
  }

  /** Loads the page anew if the cookie names another account by now, and leaves it if the cookie is gone. */
  async function followCookie() {
    const token = await getToken()
    if (token) return confirmAccount(token)
    if (isSignedIn) leave()
  }

  /** Tells this page's stores, then the other tabs. Ends when the cached replies are deleted. */
  async function publish(event: AuthEvent) {
    // What was kept for one customer is never shown to the next.
    const clearing = event !== AuthEvent.RefreshToken && clearApiCache()
    for (const listener of [...listeners])
      try {
        listener(event)
      } catch (error) {
        void Promise.reject(error) // one store that fails keeps no other from forgetting the customer
      }
    tabs.syncEvent({ name: channel, data: event })
    await clearing
  }

  /** Called for every event, or without an argument for the named ones. The result ends the subscription. */
  function subscribe(listener: (event: AuthEvent) => void): () => void
  function subscribe(events: AuthEvent | AuthEvent[], listener: () => void): () => void
  function subscribe(first: AuthEvent | AuthEvent[] | ((event: AuthEvent) => void), second?: () => void) {
    const listener =
      typeof first === 'function'
        ? (event: AuthEvent) => first(event)
        : (event: AuthEvent) => void ([first].flat().includes(event) && second?.())
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }

  async function login(login: string, password: string, saveMe = false, code = '', signal?: AbortSignal) {
    const message = { login: login.trim().toLowerCase(), password, code, saveMe }
    let reply: AuthResponse
    try {
      reply = await service.auth(message, {
        retry: false,
        signal,
        credentials: 'include',
        headers: {
          authorization: `Bearer ${await getToken()}`,
          'accept-language': currentLocale(),
          'x-token': settings.signInToken,
        },
      })
    } catch (error) {
      throw mapLoginRequestError(error)
    }
    // The reply to a typed code doesn't repeat where the code was sent: that stays known until the next sign-in.
    if (!code || reply.code_destination) codeDestination.value = reply.code_destination ?? ''
    if (!reply.token)
      throw Object.assign(createNamedError({ code: reply.error, ...describeLoginError(reply.error) }), {
        isUnclear: !reply.error,
      })
    codeDestination.value = ''
    await setToken(reply.token)
    void publish(AuthEvent.Login)
    return reply.token
  }

  /** Gives the other account's token, which the caller stores. */
  async function switchUser(login: string, password?: string, code?: string) {
    const message: SwitchUserRequest = { login }
    if (password) message.password = password
    if (code) message.code = code
    const { token, error } = await service.switchUser(message)
    if (!token) throw createNamedError({ code: error, message: describeSwitchUserError(error) })
    // Signed out in another tab meanwhile: nobody is to be signed in again by this answer.
    if (!(await isAuthorized())) throw createAbortError()
    return token
  }

  async function askForFreshToken() {
    const sent = await getToken()
    // Signed out, switched or refreshed by another tab meanwhile: whatever comes belongs to a session that is over.
    const isOver = async () => (await getToken()) !== sent
    const reply = await service.refreshToken().catch(() => undefined)
    if (!reply || (await isOver())) return getToken()
    if (reply.token) {
      await setToken(reply.token)
      void publish(AuthEvent.RefreshToken)
      return reply.token
    }
    if (reply.error === 'INTERNAL_ERROR') return sent
    // Another tab's refresh revokes the token when it is asked for, and stores the new one when its answer has arrived.
    for (let waited = 0; reply.error === 'TOKEN_REVOKED' && waited < 10; waited++) {
      await new Promise((resolve) => setTimeout(resolve, 1000))
      if (await isOver()) return getToken()
    }
    throw createNamedError({ name: refreshTokenErrorName, code: reply.error })
  }

  /** `askedFor`: the token whose reply asked for a fresh one; there is nothing to do once it has been replaced. */
  async function refreshToken(askedFor?: string) {
    const current = await getToken()
    if (!current || (askedFor && askedFor !== current)) return current
    return singleFlight(tokenRefresh, askForFreshToken)
  }

  /** Ends the session at the back end. `session` carries its token, which the cookie may no longer hold. */
  const revoke = (session?: RequestOptions) => service.logout({}, session)

  async function logout(callServer = true) {
    if (callServer) await revoke()
    lastAccount = pageAccount ?? lastAccount
    pageAccount = undefined
    isSignedIn = false
    // Waited for: a page load that follows would cut the clearing short.
    await Promise.all([clearStorage(), deleteCookie(cookie, sharedDomain()), publish(AuthEvent.Logout)])
  }

  /** The back end no longer knows the session. */
  function expire() {
    tabs.syncEvent({ name: expiryChannel })
    return logout(false)
  }

  // The page load that follows starts every store afresh.
  tabs.subscribe(channel, (event) => {
    if (event === AuthEvent.Login) void enter()
    if (event === AuthEvent.Logout) leave()
    if (event === AuthEvent.Switch) loadAnew()
  })
  // The tab in use hears of it too: the customer may have come here while the other tab waited for its reply.
  tabs.subscribeAsMaster(channel, (event) => {
    if (event === AuthEvent.Login && !isSignedIn) void enter()
    else if (event === AuthEvent.Login || event === AuthEvent.Switch) loadAnew()
    if (event !== AuthEvent.Logout) return
    void clearApiCache() // a reply that is on its way must not be stored after the other tab's clearing
    // In Firefox the message may arrive before the cookie has gone. Else at once: a request would end as an expired session.
    setTimeout(followCookie, readAllCookies().get(cookie) ? 300 : 0)
  })
  for (const subscribe of [tabs.subscribe, tabs.subscribeAsMaster])
    subscribe(expiryChannel, () => void (hasExpired = true))
  window.addEventListener('focus', () => {
    prolongSession()
    void followCookie()
  })

  return {
    AuthEvent,
    refreshTokenErrorName,
    codeDestination,
    defaultLoginErrorMessage,
    getToken,
    getPageAccount: () => pageAccount,
    getLastAccount: () => pageAccount ?? lastAccount,
    isAuthorized,
    isStaffLogin,
    setToken,
    /** Whether the browser keeps the session's cookie. If not, nobody can sign in. */
    canKeepToken: () => keepsCookie(attributes),
    confirmAccount,
    subscribe,
    login,
    switchUser,
    refreshToken,
    revoke,
    logout,
    expire,
    notifyAboutSwitch: () => void publish(AuthEvent.Switch),
    /** After a sign-in that has stored its token itself. */
    syncLogin: () => void publish(AuthEvent.Login),
    loginErrorCodeIsCodeRequired: is('CODE_REQUIRED'),
    loginErrorCodeIsCodeRequiredEmail: is('CODE_REQUIRED_EMAIL'),
    loginErrorCodeIsCodeRequiredSms: is('CODE_REQUIRED_SMS'),
    loginErrorCodeIsCodeRequiredTotp: is('CODE_REQUIRED_TOTP'),
    loginErrorCodeIsCodeSentLimit: is('CODE_SENT_LIMIT'),
    loginErrorCodeIsIncorrectCode: is('INCORRECT_CODE'),
    loginErrorCodeIsEmptyLogin: is('EMPTY_LOGIN'),
    loginErrorCodeIsEmptyPassword: is('EMPTY_PASSWORD'),
    loginErrorCodeIsIncorrectCredentials: is('INCORRECT_CREDENTIALS'),
    loginErrorCodeIsExpiredPassword: is('EXPIRED_PASSWORD'),
  }
})
