/**
 * An order whose page went while it was under way, by a reload, a closed window or a customer who waited for too long:
 * nobody has heard how it ended, and the next press would buy the same once more. So it is noted for an hour, by its page,
 * whoever signs in meanwhile.
 */
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAbortError } from '@/core/errors/errors'
import { isRefusal } from '@/core/errors/refusals'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { t } from '@/core/text/i18n'
import { placeOfPage } from '@/session/droppedPage'
import { onCustomerLeft } from '@/session/topicStore'

const prefix = 'order'
const lifetime = 3_600
/** In ms. A reload fails what is under way a moment before the page goes. */
const lastMoment = 1_000
/** By page, the newest of this window's own. It is watched while somebody is there to hear how it ends. */
const underWay = new Map<string, { isWatched: () => boolean }>()

/** Runs what spends money. */
export async function noted<Result>(send: () => Promise<Result>, hasStayed = () => true) {
  const page = placeOfPage()
  const own = { isWatched: hasStayed }
  const stopListening = onCustomerLeft(() => (own.isWatched = () => false))
  underWay.set(page, own)
  setStorageItem(page, true, prefix, { lifetime, tags: [StorageTag.KEPT] })
  function forget() {
    if (underWay.get(page) !== own) return
    underWay.delete(page)
    removeStorageItem(page, prefix)
  }
  try {
    const result = await send()
    forget()
    return result
  } catch (error) {
    // Without a session nothing is ordered, and the page goes at once.
    if (isRefusal(error) || GlobalErrorHandler.isThrowable(error)) forget()
    // What is answered after a sign-out or an account switch is called off: the customer never hears of it.
    else if (!isAbortError(error)) {
      own.isWatched = () => true // it has ended, and that is told
      setTimeout(forget, lastMoment)
    }
    throw error
  } finally {
    stopListening()
  }
}

export const cutOffText = () =>
  t('Прошлый заказ с этой страницы остался без ответа и мог быть принят. Проверьте это, прежде чем заказывать ещё раз')

/** Whether the last order was cut off. It is told only once: who presses again wants another. */
export async function wasCutOff() {
  const page = placeOfPage()
  if (underWay.get(page)?.isWatched() || !(await getStorageItem(page, prefix))) return false
  removeStorageItem(page, prefix)
  return true
}
