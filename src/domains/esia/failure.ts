import { isInterruption } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

/** What ends the session, or was called off, goes its usual way. */
export function warnOfFailure(error: unknown, message = t('Что-то пошло не так. Повторите попытку позже')) {
  if (isInterruption(error)) throw error
  showNotification({ type: 'warning', message })
}
