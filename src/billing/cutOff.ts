/**
 * An order whose page went while it was under way, by a reload, a closed window or a customer who waited for too long:
 * nobody has heard how it ended, and the next press would buy the same once more. So it is noted, by its page, whoever signs
 * in meanwhile.
 */
import { isAbortError, isAppError } from '@/core/errors/errors'
import { isTurnedDown } from '@/core/errors/lostReply'
import { isRefusal } from '@/core/errors/refusals'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { t } from '@/core/text/i18n'
import { placeOfPage } from '@/session/droppedPage'
import { onCustomerLeft } from '@/session/topicStore'

const prefix = 'order'
/** In s. A phone may sleep on it over a weekend. */
const lifetime = 3 * 86_400
/** By page, the newest of this window's own. It is watched while somebody is there to hear how it ends. */
const underWay = new Map<string, { isWatched: () => boolean }>()

/** Refusals with a text of their own keep the back end's code. Without a session nothing is ordered either. */
const isRefused = (error: unknown) =>
  isRefusal(error) || isTurnedDown(error) || (isAppError(error) && error.code !== undefined)

/** In ms. On a slow line the old page stays for as long after a press of "reload". What it hears and tells then, nobody reads. */
const longestReload = 30_000
let reloadedAt = -longestReload
window.addEventListener('beforeunload', () => (reloadedAt = performance.now()))
const isBeingLeft = () => performance.now() - reloadedAt < longestReload

/** Runs what spends money. A reload may have failed the request, so the note stays where there was no answer. */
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
    if (isBeingLeft()) own.isWatched = () => true
    else forget()
    return result
  } catch (error) {
    if (isRefused(error)) forget()
    // What is answered after a sign-out or an account switch is called off: the customer never hears of it.
    else if (!isAbortError(error)) own.isWatched = () => true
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
