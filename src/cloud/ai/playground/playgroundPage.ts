import { createAbortError } from '@/core/errors/errors'
import { errorText } from '../gateway'

export type PlaygroundPage = ReturnType<typeof createPlaygroundPage>

/** What the parts of the playground know of their page. `isOwner`: its customer is still the one who is signed in. */
export function createPlaygroundPage(isOwner: () => boolean) {
  const page = {
    /** The page is hidden behind another page of the section, or gone. */
    hidden: false,
    destroyed: false,
    /** The answer whose stream is being read: nothing stored may be written over it. */
    streamingMessageId: '',

    ensureOwner() {
      if (page.destroyed || !isOwner()) throw createAbortError()
    },
    /** Nothing behind its `await` runs for a page that is gone or for another customer. */
    owned: <Reply>(request: Promise<Reply>) => request.finally(page.ensureOwner),

    /** Puts a failure's text on a chat or under a message. */
    reportError(error: unknown, place: { errorMessage?: string } | undefined) {
      const text = errorText(error)
      if (text && place && !page.hidden) place.errorMessage = text
    },
  }
  return page
}
