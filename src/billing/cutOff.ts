/**
 * An order whose page went while it was under way, by a reload, a closed window or a customer who waited for too long:
 * nobody has heard how it ended, and the next press would buy the same once more. So it is noted, by its page, whoever signs
 * in meanwhile.
 */
import { isAppError } from '@/core/errors/errors'
import { isTurnedDown, isUnanswered } from '@/core/errors/lostReply'
import { isRefusal } from '@/core/errors/refusals'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { t } from '@/core/text/i18n'
import { onceSeen, placeOfPage } from '@/session/droppedPage'
import { onCustomerLeft } from '@/session/topicStore'

const prefix = 'order'
/** In s. A phone may sleep on it over a weekend. */
const lifetime = 3 * 86_400
/** By page: whether the form of this window's newest order is still there. */
const underWay = new Map<string, () => boolean>()

/** Refusals with a text of their own keep the back end's code. Without a session nothing is ordered either. */
const isRefused = (error: unknown) =>
  isTurnedDown(error) || (!isUnanswered(error) && (isRefusal(error) || (isAppError(error) && error.code !== undefined)))

/**
 * Runs what spends money. Without an answer the note stays: a reload may have failed the request, and only the form that sent
 * it can look whether it went through.
 */
export async function noted<Result>(send: () => Promise<Result>, hasStayed = () => true) {
  const page = placeOfPage()
  underWay.set(page, hasStayed)
  const isNewest = () => underWay.get(page) === hasStayed
  const stopListening = onCustomerLeft(() => isNewest() && underWay.delete(page))
  setStorageItem(page, true, prefix, { lifetime, tags: [StorageTag.KEPT] })
  function forget() {
    stopListening()
    if (!isNewest()) return
    underWay.delete(page)
    removeStorageItem(page, prefix)
  }
  try {
    const result = await send()
    onceSeen(forget)
    return result
  } catch (error) {
    if (isRefused(error)) forget()
    throw error
  }
}

export const cutOffText = () =>
  t('Прошлый заказ с этой страницы остался без ответа и мог быть принят. Проверьте это, прежде чем заказывать ещё раз')

/** Whether the last order was cut off. It is told only once: who presses again wants another. */
export async function wasCutOff() {
  const page = placeOfPage()
  if (underWay.get(page)?.() || !(await getStorageItem(page, prefix))) return false
  removeStorageItem(page, prefix)
  return true
}
