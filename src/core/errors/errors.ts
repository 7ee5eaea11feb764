/** Every error that the panel itself raises. Both request clients throw the same family. */
import { t } from '../text/i18n'

interface ErrorReply {
  status?: number
  statusText?: string
  headers?: Record<string, string>
  data?: unknown
}

interface RequestErrorParts {
  reply?: ErrorReply
  message?: string
  statusCode?: number
  cause?: unknown
  /** What was asked, without query and values: fit for a log. */
  path?: string
  /** Digest of the session token that the request carried. */
  session?: string
  change?: RequestError['change']
}

/** Said where a change may have been done and nothing more is known. */
export const doubtText = () =>
  t('Подтверждения нет, но запрос мог быть принят. Проверьте это, прежде чем отправлять его ещё раз')

export class RequestError extends Error {
  override name = 'RequestError'
  readonly statusCode: number | undefined
  /** The reply's headers, names in lower case. */
  readonly headers: Readonly<Record<string, string>>
  /** The reply's body. */
  readonly data: unknown
  readonly path: string | undefined
  readonly session: string | undefined
  /** Of a change without a reply: it was begun offline, or it has left the device and may have been done. */
  readonly change: 'unsent' | 'unanswered' | undefined

  constructor(parts: RequestErrorParts = {}, statusCode = parts.statusCode) {
    const { reply, message, cause, path, session, change } = parts
    super(reply?.statusText || message || t('Что-то пошло не так... Попробуйте повторить позже'), { cause })
    this.statusCode = statusCode
    this.headers = reply?.headers ?? {}
    this.data = reply?.data
    this.path = path
    this.session = session
    this.change = change
  }

  get status() {
    return this.statusCode
  }
}

export class CommonRequestError extends RequestError {
  override name = 'CommonRequestError'
  constructor(parts: RequestErrorParts = {}) {
    super(parts, parts.statusCode ?? parts.reply?.status ?? 0)
  }
}

/** No reply arrived. */
export class NetworkRequestError extends RequestError {
  override name = 'NetworkRequestError'
  constructor(parts: RequestErrorParts = {}) {
    super(parts, 1101)
  }
}

export class UnauthorizedRequestError extends RequestError {
  override name = 'UnauthorizedRequestError'
  constructor(parts: RequestErrorParts = {}) {
    super(parts, 401)
  }
}

export class ForbiddenRequestError extends RequestError {
  override name = 'ForbiddenRequestError'
  constructor(parts: RequestErrorParts = {}) {
    super(parts, 403)
  }
}

/** A reply of the older panel that carries `error_code`. */
export class AjaxJClientRequestError extends Error {
  override name = 'AjaxJClientRequestError'
  readonly code: unknown
  readonly description: string | undefined
  readonly identifier: string | undefined
  readonly headers: Readonly<Record<string, string>>

  constructor({ body, headers = {} }: { body: unknown; headers?: Record<string, string> }) {
    super('')
    const refusal = body as { error_code?: unknown; error_description?: string; error_identifier?: string }
    this.code = refusal.error_code
    this.description = refusal.error_description
    this.identifier = refusal.error_identifier
    this.headers = headers
  }
}

/** An error with a message for the customer; what no screen handles is shown as a toast. */
export class AppError extends Error {
  override name = 'AppError'
  /** The reply held neither a result nor a refusal: what was asked for may have been done. */
  isUnclear = false
  constructor(
    message?: string,
    readonly code?: unknown,
    /** The message is markup of our own, with every value in it escaped. */
    readonly trustedHtml = false,
  ) {
    super(message ?? t('Что-то пошло не так. Попробуйте повторить позже или обратитесь в техническую поддержку.'))
  }
}

export function createNamedError(parts: { name?: string; message?: string; code?: unknown; trustedHtml?: boolean }) {
  const error = new AppError(parts.message, parts.code, parts.trustedHtml)
  error.name = parts.name ?? 'AnonymousError'
  return error
}

export const isAppError = (value: unknown): value is AppError => value instanceof AppError

export const isNotFound = (error: unknown) => error instanceof RequestError && error.status === 404

/** For a result that is no longer wanted: the code behind its `await` doesn't run, and the global error handler says nothing. */
export const createAbortError = () => new RequestError({ cause: new DOMException('Cancelled', 'AbortError') })

/** The caller itself cancelled the request. */
export const isAbortError = (value: unknown): value is RequestError =>
  value instanceof RequestError && (value.cause as Error | undefined)?.name === 'AbortError'

/** The session store names the error of a refused token refresh so. */
export const refreshTokenErrorName = 'RefreshTokenError'
