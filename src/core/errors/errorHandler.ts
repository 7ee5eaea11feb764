/** The end of every error that no screen has handled. It works without the network. */
import type { App } from 'vue'
import type { Router } from 'vue-router'
import { settings } from '@/config'
import { DoubtError } from '../changes/outcome'
import { appConstants } from '../constants'
import { readCookie } from '../storage/cookies'
import { digest } from '../transport/digest'
import { sendLog, writeLog } from './errorLog'
import {
  AjaxJClientRequestError,
  AppError,
  doubtText,
  ForbiddenRequestError,
  isAbortError,
  isAppError,
  NetworkRequestError,
  refreshTokenErrorName,
  RequestError,
  UnauthorizedRequestError,
} from './errors'
import { escapeHtml } from '../text/html'
import { t } from '../text/i18n'
import { ports } from '../ports'
import { singleFlight, whenLanded } from '../async/singleFlight'

type FailedRequest = RequestError | AjaxJClientRequestError

const identifierOf = (error: FailedRequest) =>
  error.headers['global-request-id'] || (error instanceof AjaxJClientRequestError ? error.identifier : undefined)

/** Writes no more of a request than its path: bodies, headers and queries hold passwords and tokens. */
function log(error: unknown) {
  if (error instanceof RequestError)
    console.error(`[GlobalErrorHandler] ${error.name} ${error.status ?? ''} ${error.path} ${identifierOf(error) ?? ''}`)
  else if (error instanceof AjaxJClientRequestError)
    console.error(`[GlobalErrorHandler] error_code ${error.code} ${identifierOf(error) ?? ''}`)
  else console.error(error)
}

function showFatal(message: string) {
  ports.showToast({ type: 'fatal-error', message, trustedHtml: true })
}

function showFailedRequest(error: FailedRequest) {
  if (error instanceof RequestError && error.change === 'unanswered')
    return ports.showToast({ type: 'error', message: doubtText(), isAboutMoney: true })
  if (error instanceof NetworkRequestError)
    return showFatal(
      t(
        'При отправке запроса произошла ошибка. <br>Если это повторится, обратитесь в службу тех.поддержки, сообщив код ошибки: {0}.',
        [error.statusCode!],
      ),
    )
  const identifier = identifierOf(error)
  showFatal(
    identifier
      ? t(
          'При отправке запроса что-то пошло не так. <br>Если это повторится обратитесь в службу технической поддержки, сообщив код ошибки: {0}',
          [escapeHtml(identifier)],
        )
      : t(
          'При отправке запроса произошла ошибка. <br>Если это повторится, пожалуйста, обратитесь в нашу службу технической поддержки.',
        ),
  )
}

/** The name under which the session's token is renewed, one refresh at a time. */
export const tokenRefresh = 'auth.refreshToken'

const signOut = (how: 'navigate' | 'reload') =>
  singleFlight('GlobalErrorHandler:signOut', async () => {
    await ports.signOut()
    ports.goToSignIn(how)
  })

/** A refusal that belongs to an earlier session says nothing about the present one. */
async function endSession(error: RequestError, how: 'navigate' | 'reload') {
  log(error)
  await whenLanded(tokenRefresh) // a refresh makes the old token invalid before the new one is here
  const token = await readCookie(appConstants.JWT_COOKIE_KEY)
  // On the sign-in page there is no session to end: without a message the press would seem to do nothing.
  if (!token && location.pathname === '/login') return showFailedRequest(error)
  if (error.session === undefined || error.session === digest(token)) return signOut(how)
  if (token) showFailedRequest(error)
}

/** A page or dialog whose script did not load: the click that asked for it must not just do nothing. */
export const isMissingScript = (error: unknown) =>
  error instanceof Error &&
  /dynamically imported module|Importing a module script failed|Unable to preload CSS/i.test(error.message)

/** After a deployment the scripts of the old pages are gone, and support can't mend that. */
function showMissingScript() {
  if (!navigator.onLine) return showFailedRequest(new NetworkRequestError())
  showFatal(t('Не удалось загрузить часть панели: вероятно, она обновилась. Перезагрузите страницу'))
}

/** Errors in the panel's own code that came from a press: a toast tells of these. */
const ofPresses = new WeakSet<Error>()

/** `useRunning` reports a TypeError here, such as from an empty reply: without a toast the button would seem dead. */
export function noteFailedPress(error: unknown) {
  if (error instanceof TypeError) ofPresses.add(error)
}

function handle(error: unknown): unknown {
  if (isAbortError(error)) return
  if (error instanceof UnauthorizedRequestError) return endSession(error, 'navigate')
  if (error instanceof ForbiddenRequestError) return endSession(error, 'reload')
  if (error instanceof RequestError || error instanceof AjaxJClientRequestError) {
    showFailedRequest(error)
    const status = error instanceof RequestError ? (error.statusCode ?? 0) : 0
    if (status >= 400 && status !== 404) log(error)
    if (status >= 500 && !(error instanceof NetworkRequestError)) return writeLog(error)
    return
  }
  if (isAppError(error)) {
    if (error.name === refreshTokenErrorName && error.code !== 'INTERNAL_ERROR') return signOut('navigate')
    const { message, trustedHtml } = error
    const isAboutMoney = error instanceof DoubtError
    return ports.showToast({ type: 'error', message: message || new AppError().message, trustedHtml, isAboutMoney })
  }
  const { message = '', stack = '' } = (error ?? {}) as Partial<Error>
  if (navigator.userAgent.includes('Firefox') && message.includes('Permission denied to access property "apply"'))
    return
  log(error)
  if (isMissingScript(error)) return showMissingScript()
  if (ofPresses.has(error as Error)) ports.showToast({ type: 'error', message: new AppError().message })
  if (!settings.ignoredErrorSource || !stack.includes(settings.ignoredErrorSource)) return writeLog(error)
}

/** One error can arrive twice: from the component and as an unhandled rejection. */
const handled = new WeakSet<object>()

export const GlobalErrorHandler = {
  /** Whoever catches errors throws these on: they end the session. */
  isThrowable: (error: unknown): error is RequestError =>
    error instanceof UnauthorizedRequestError || error instanceof ForbiddenRequestError,

  /** For a reload that nobody has asked for: `load().catch(GlobalErrorHandler.ignoreUnlessThrowable)`. */
  ignoreUnlessThrowable(error: unknown) {
    if (GlobalErrorHandler.isThrowable(error)) throw error
  },

  /** The same where nobody waits for the result. */
  handleIfThrowable(error: unknown) {
    if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
  },

  handleError(value: unknown) {
    const error = value && typeof value === 'object' && 'rejection' in value ? value.rejection : value
    if (error && typeof error === 'object') {
      if (handled.has(error)) return
      handled.add(error)
    }
    void handle(error)
  },

  writeLog,
  sendLog,

  /** For what components, the router and forgotten promises raise. */
  install(app: App, router: Router) {
    app.config.errorHandler = GlobalErrorHandler.handleError
    router.onError(GlobalErrorHandler.handleError)
    window.addEventListener('unhandledrejection', (event) => {
      event.preventDefault() // else the browser logs the whole error
      GlobalErrorHandler.handleError(event.reason)
    })
  },
}
