import { outcomeOf } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

/** What ends the session, or was called off, goes its usual way. */
export function warnOfFailure(error: unknown, message = t('Что-то пошло не так. Повторите попытку позже')) {
  if (outcomeOf(error) === 'left') throw error
  showNotification({ type: 'warning', message })
}
