import { DoubtError, outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

/** What ends the session, or was called off, goes its usual way. What may have been done is no failure. */
export function warnOfFailure(error: unknown, message = t('Что-то пошло не так. Повторите попытку позже')) {
  if (outcomeOf(error) === 'left') throw error
  if (error instanceof DoubtError) return GlobalErrorHandler.handleError(error)
  showNotification({ type: 'warning', message })
}
