import { outcomeOf } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { isRefusal } from '@/core/errors/refusals'
import type { RegistryErrorCode } from '@/service-definitions/registry.v1'
import { showNotification } from '@/uikit/feedback/notifications'

/** Refusals that mean: it is gone already, or what held it is. */
const goneCodes: unknown[] = [
  'REGISTRY_NOT_FOUND',
  'REPOSITORY_NOT_FOUND',
  'TAG_NOT_FOUND',
  'TOKEN_NOT_FOUND',
] satisfies RegistryErrorCode[]

/** Says how a removal has ended. False when somebody else was quicker. */
export async function tellRemoval(removal: Promise<unknown>, texts: { removed: string; gone: string; failed: string }) {
  try {
    await removal
  } catch (error) {
    if (outcomeOf(error) === 'left') throw error
    if (!isRefusal(error) || !goneCodes.includes(error.code)) throw new AppError(texts.failed)
    showNotification({ type: 'info', message: texts.gone })
    return false
  }
  showNotification({ type: 'success', message: texts.removed })
  return true
}
