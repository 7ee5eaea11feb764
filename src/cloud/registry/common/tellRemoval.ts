import { AppError } from '@/core/errors/errors'
import { isUnanswered } from '@/core/errors/lostReply'
import { isRefusal } from '@/core/errors/refusals'
import type { RegistryErrorCode } from '@/service-definitions/registry.v1'
import { showNotification } from '@/uikit/feedback/notifications'

/** Says how a removal has ended. False when the refusal `goneCode` tells that somebody else was quicker. */
export async function tellRemoval(
  removal: Promise<unknown>,
  goneCode: RegistryErrorCode,
  texts: { removed: string; gone: string; failed: string },
) {
  try {
    await removal
  } catch (error) {
    if (!isRefusal(error) && !isUnanswered(error)) throw error
    if (!isRefusal(error, goneCode)) throw new AppError(texts.failed)
    showNotification({ type: 'info', message: texts.gone })
    return false
  }
  showNotification({ type: 'success', message: texts.removed })
  return true
}
