import { outcomeOf } from '@/core/changes/outcome'
import { AjaxJClientRequestError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import type { VerificationCheck } from '@/service-definitions/domains.legacy'
import { showNotification } from '@/uikit/feedback/notifications'

/**
 * The `confirm` of one dialog. A right code whose reply is lost is spent, and the next attempt refused as wrong: `check` then
 * tells whether all is confirmed already. If not, it has sent another code.
 */
export function confirmOnce(confirm: (code: string) => Promise<unknown>, check: () => Promise<VerificationCheck>) {
  let isUnsure = false
  return async (code: string) => {
    try {
      await confirm(code)
    } catch (error) {
      const isRefused = error instanceof AjaxJClientRequestError
      if (!isRefused || !isUnsure) {
        isUnsure ||= outcomeOf(error) === 'unknown'
        throw error
      }
      isUnsure = false
      const answer = await check().catch(() => undefined)
      if (answer?.verified) return
      if (answer) showNotification({ type: 'info', message: t('Мы отправили вам новый код') })
      throw error
    }
  }
}
