import { firstValueFrom } from 'rxjs'
import { useRouter } from 'vue-router'
import { outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAppError } from '@/core/errors/errors'
import { useService } from '@/core/services'
import { t } from '@/core/text/i18n'
import { MainService } from '@/core/transport/mainService'
import { useAuthStore } from '../auth'
import { TwoFactorSendType } from './codeTypes'
import type { LoginModel } from './steps'

const askedCodes = new Map<unknown, TwoFactorSendType>([
  ['CODE_REQUIRED', TwoFactorSendType.Sms],
  ['CODE_REQUIRED_SMS', TwoFactorSendType.Sms],
  ['CODE_REQUIRED_EMAIL', TwoFactorSendType.Email],
  ['CODE_REQUIRED_TOTP', TwoFactorSendType.Totp],
])

export const codeOf = (error: unknown) => (isAppError(error) ? error.code : undefined)
/** The way in which the server wants a second factor; absent when the sign-in failed for another reason. */
export const askedSendType = (error: unknown) => askedCodes.get(codeOf(error))

export const noCookieText = () =>
  t('Браузер не сохраняет файлы cookie, поэтому войти не получится. Разрешите их для этого сайта и обновите страницу.')

const byLink = (path: string, words: string) => `<a href="${path}">${words}</a>`

/** Signed in, but the panel did not open. A code works once, so the next press with the same words only opens the panel. */
let entered: { login: string; password: string } | undefined
export const forgetEntry = () => void (entered = undefined)

/** What the steps that end in a signed-in session have in common. */
export function useSignIn() {
  const router = useRouter()
  const auth = useAuthStore()

  const isLoggedIn = async ({ login, password }: { login: string; password: string }) =>
    entered?.login === login && entered.password === password && (await auth.isAuthorized())

  async function logIn({ login, password, saveMe }: Omit<LoginModel, 'code'>, code = '', signal?: AbortSignal) {
    if (await isLoggedIn({ login, password })) return
    await auth.login(login, password, saveMe, code, signal)
    entered = { login, password }
  }

  /** Whether a password is the account's by now; only a sign-in can tell. */
  const isPassword = (login: string, password: string, signal: AbortSignal) =>
    logIn({ login, password, saveMe: false }, '', signal).then(
      () => true,
      (refusal: unknown) => askedSendType(refusal) !== undefined,
    )

  const isHere = () => router.currentRoute.value.name === 'login'
  async function withdraw(token: string) {
    forgetEntry()
    if ((await auth.getToken()) !== token) return // another tab's by now
    await auth.logout(false)
    await auth.revoke({ headers: { Authorization: `Bearer ${token}` }, keepalive: true }).catch(() => {})
  }

  /**
   * The rest of every way in, once the token is stored. The page behind "/" leads on to where the customer wants to be. Who
   * leaves the step meanwhile (`signal`) has thought better of it, and is not signed in.
   */
  async function enterPanel(signal?: AbortSignal) {
    const token = await auth.getToken()
    if (!token && !(await auth.canKeepToken())) throw new AppError(noCookieText())
    const leave = () => void (isHere() && withdraw(token))
    signal?.addEventListener('abort', leave)
    try {
      await firstValueFrom(useService(MainService).createNewSession())
      await router.replace('/').catch(() => {}) // the router itself reports what its guards could not load
    } catch (error) {
      if (GlobalErrorHandler.isThrowable(error)) await withdraw(token) // no session after all
      if (outcomeOf(error) === 'left') throw error
    } finally {
      signal?.removeEventListener('abort', leave)
    }
    if (!isHere()) return forgetEntry()
    if (!(await auth.isAuthorized())) return
    const wayOut = byLink('/logout', t('выйдите из него'))
    throw new AppError(
      t('Вы вошли в аккаунт, но панель не открылась. Попробуйте ещё раз или {0}.', [wayOut]),
      undefined,
      true,
    )
  }

  /** Throws a coded error in its own words. Other failures, and the codes in `unhelpful`, get the usual text. */
  function throwInWords(error: unknown, ...unhelpful: string[]): never {
    throw isAppError(error) && !unhelpful.includes(error.code as string)
      ? error
      : new AppError(auth.defaultLoginErrorMessage)
  }
  return { auth, isLoggedIn, logIn, isPassword, enterPanel, throwInWords }
}
