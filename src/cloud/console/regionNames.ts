import type { Resource } from '@/core/async/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAbortError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

const toldOf = new WeakSet<object>()

/** For labels, which make do with ids. Each of them asks anew; the customer hears of a failure once, until a load succeeds. */
export async function ensureRegionNames(regions: Pick<Resource<unknown>, 'ensure'>) {
  try {
    await regions.ensure()
    toldOf.delete(regions)
  } catch (error) {
    if (GlobalErrorHandler.isThrowable(error)) return GlobalErrorHandler.handleError(error)
    if (isAbortError(error) || toldOf.has(regions)) return
    toldOf.add(regions)
    showNotification({ type: 'warning', message: t('Не удалось загрузить регионы. Вместо их названий показаны коды') })
  }
}
