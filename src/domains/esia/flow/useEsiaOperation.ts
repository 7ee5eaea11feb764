import { ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { attempt } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAppError, isNotFound } from '@/core/errors/errors'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { OperationServiceHttpClient } from '@/service-definitions/esiaProtected'
import { usePresence } from '@/uikit/actions/usePresence'
import { showNotification } from '@/uikit/feedback/notifications'
import type { EsiaFlow } from '../flows'
import { useEsiaStore, type SignIn } from './esiaStore'
import { portalAddress, readReturn } from './portal'

export const fetchOperation = (access_token: string, signIn?: SignIn) =>
  createServiceClient(OperationServiceHttpClient).get({ access_token, ...signIn })

export const rateLimitText = () => t('Лимит попыток подтверждения исчерпан. Обратитесь в поддержку')

interface Departure {
  esiaUrl?: string
  state?: string
  /** The portal signs the customer out first, so that he can choose the account. */
  logoutUrl?: string
  isForOrganisation?: boolean
}

/** One operation's dealings with the outside: the trips to the portal and back, and the requests. */
export function useEsiaOperation(flow: EsiaFlow, token: string) {
  const route = useRoute()
  const router = useRouter()
  const store = useEsiaStore()
  const { isHere } = usePresence()
  const service = createServiceClient(OperationServiceHttpClient)

  /** Never cleared: the page is being left. */
  const isLeaving = ref(false)
  const isRetrying = ref(false)

  function authorizeGosuslugi({ esiaUrl, state, logoutUrl, isForOrganisation }: Departure) {
    if (isLeaving.value || !isHere()) return
    const [login, logout] = [portalAddress(esiaUrl), portalAddress(logoutUrl)]
    if (!login || !state) throw new AppError()
    const trip = { flow, token, expectedState: state, isForOrganisation }
    if (logout) store.startRelogin(trip, login)
    else store.startAuthorization(trip)
    isLeaving.value = true
    location.replace(logout ?? login)
  }

  /** The sign-in that this tab has come back with. A pair in the address counts only with the state that was sent out. */
  async function resolveCodeState(): Promise<SignIn | undefined> {
    const returned = readReturn(route.query)
    const { state, code: storedCode } = store.getStoredCodeState(token)
    const code = (returned.state === state && returned.code) || storedCode
    const signIn = code && state ? { code, state } : undefined
    if (signIn) store.saveCodeState(token, signIn)
    if (returned.code || returned.state)
      await router.replace({ query: { ...route.query, code: undefined, state: undefined } })
    return signIn
  }

  async function confirm() {
    const isApproved = async () => (await fetchOperation(token)).status === 'APPROVED'
    await attempt(() => accept(service.confirm({ access_token: token }), 'success'), { done: isApproved })
  }

  async function relogin({ onRevoked }: { onRevoked: () => void }) {
    isRetrying.value = true
    try {
      const success = await accept(service.relogin({ access_token: token }), 'success', {
        RATE_LIMITED: rateLimitText(),
      })
      if (!success.logout_url || !success.logout_state) throw new RefusalError()
      authorizeGosuslugi({ esiaUrl: success.login_url, state: success.login_state, logoutUrl: success.logout_url })
    } catch (error) {
      isRetrying.value = false
      if (isNotFound(error)) return onRevoked()
      if (GlobalErrorHandler.isThrowable(error)) throw error
      showNotification({ type: 'error', message: (isAppError(error) ? error : new AppError()).message })
    }
  }

  return { isLeaving, isRetrying, authorizeGosuslugi, resolveCodeState, confirm, relogin }
}
