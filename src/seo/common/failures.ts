import { DoubtError } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAbortError, isAppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

export const warn = (message: string) => showNotification({ type: 'warning', message })

export const generalFailure = () =>
  t('При выполнении запроса что-то пошло не так. Попробуйте позже или обратитесь в поддержку')

/** How the tools tell of a failed request: `load().catch(warnOfFailure)`. False for one that was merely called off. */
export function warnOfFailure(error?: unknown, message = generalFailure()) {
  if (isAbortError(error)) return false
  if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
  else warn(message)
  return true
}

/** The same, but a refusal and whatever else has words of its own is told in them; a doubt stands until it is read. */
export function warnOfAnything(error: unknown) {
  if (error instanceof DoubtError) GlobalErrorHandler.handleError(error)
  else warnOfFailure(error, isAppError(error) ? error.message : undefined)
}
