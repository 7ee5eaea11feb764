import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAbortError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

export const warn = (message: string) => showNotification({ type: 'warning', message })

/** How the tools tell of a failed request: `load().catch(warnOfFailure)`. False for one that was merely called off. */
export function warnOfFailure(error?: unknown) {
  if (isAbortError(error)) return false
  if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
  else warn(t('При выполнении запроса что-то пошло не так. Попробуйте позже или обратитесь в поддержку'))
  return true
}
