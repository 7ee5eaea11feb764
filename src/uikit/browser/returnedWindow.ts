/**
 * Another site may lead the window that was opened for it back here, such as a bank after a payment. The page that has opened it
 * goes on by itself. If the customer went on in the second window too, he would order twice: so that one closes.
 */
import { quietly } from '@/core/storage/storageAdapter'

const key = 'zorun-returns-to'

export function noteReturn(opened: Window, mayReturn: boolean) {
  // A new window begins with a copy of this tab's session storage.
  quietly(() => opened.sessionStorage.clear())
  if (mayReturn) quietly(() => opened.sessionStorage.setItem(key, location.pathname))
}

/**
 * Closes the window only if it has come back to the page it was opened from: on any other the customer may go on in it. It need
 * not know its opener any more: a bank's "Cross-Origin-Opener-Policy" takes that away for good.
 */
export function closeReturned() {
  const isReturned = quietly(() => sessionStorage.getItem(key)) === location.pathname
  quietly(() => sessionStorage.removeItem(key))
  if (isReturned) window.close()
  return isReturned && window.closed
}
