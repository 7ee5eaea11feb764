import { firstValueFrom } from 'rxjs'
import { useRouter } from 'vue-router'
import { isAppError } from '@/core/errors/errors'
import { useService } from '@/core/services'
import { MainService } from '@/core/transport/mainService'
import { useNotifications } from '@/uikit/feedback/notifications'
import { useAuthStore } from '../auth'
import { TwoFactorSendType } from './codeTypes'

const askedCodes = new Map<unknown, TwoFactorSendType>([
  ['CODE_REQUIRED', TwoFactorSendType.Sms],
  ['CODE_REQUIRED_SMS', TwoFactorSendType.Sms],
  ['CODE_REQUIRED_EMAIL', TwoFactorSendType.Email],
  ['CODE_REQUIRED_TOTP', TwoFactorSendType.Totp],
])

export const codeOf = (error: unknown) => (isAppError(error) ? error.code : undefined)
/** The way in which the server wants a second factor; absent when the sign-in failed for another reason. */
export const askedSendType = (error: unknown) => askedCodes.get(codeOf(error))

/** What the steps that end in a signed-in session have in common. */
export function useSignIn() {
  const router = useRouter()
  const auth = useAuthStore()
  const { showNotification } = useNotifications()

  /** Whether a password is the account's by now; only a sign-in can tell. */
  const isPassword = (login: string, password: string, signal: AbortSignal) =>
    auth.login(login, password, false, '', signal).then(
      () => true,
      (refusal: unknown) => askedSendType(refusal) !== undefined,
    )

  /** The rest of every way in, once the token is stored. The page behind "/" leads on to where the customer wants to be. */
  async function enterPanel() {
    await firstValueFrom(useService(MainService).createNewSession())
    await router.replace('/').catch(() => {}) // the router itself reports what its guards could not load
  }
  /** A coded error speaks for itself; any other failure, and those that name what the form cannot help, get the usual text. */
  function showFailure(error: unknown, ...unhelpful: string[]) {
    const { message, trustedHtml } =
      isAppError(error) && !unhelpful.includes(error.code as string)
        ? error
        : { message: auth.defaultLoginErrorMessage, trustedHtml: false }
    showNotification({ type: 'error', message, trustedHtml })
  }
  return { auth, isPassword, enterPanel, showFailure }
}
