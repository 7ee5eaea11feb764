import { outcomeOf } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { warn } from '@/seo'
import { showNotification } from '@/uikit/feedback/notifications'

/** Tells how a change of a site went. Its dialog closes either way. */
export const tellOutcome = (change: Promise<unknown>, message: string, failure = new AppError().message) =>
  change.then(
    () => void showNotification({ type: 'success', message }),
    (error: unknown) => {
      if (outcomeOf(error) === 'left') throw error
      warn(failure)
    },
  )
