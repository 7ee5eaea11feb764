import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

let warnedAt = 0

/** All editors of a page reach the limit together, and it is said once. */
export function warnOfNodeLimit() {
  if (Date.now() - warnedAt <= 5_000) return
  warnedAt = Date.now()
  showNotification({ type: 'warning', message: t('Достигнут лимит нод на кластер') })
}
