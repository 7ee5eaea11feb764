/**
 * An order whose page went while it was under way, by a reload or a closed window: nobody has heard how it ended, and the
 * next press would buy the same once more. So it is noted for an hour, by its page.
 */
import { getStorageItem, removeStorageItem, setStorageItem } from '@/core/storage/storage'
import { t } from '@/core/text/i18n'

const prefix = 'order'
const lifetime = 3_600
const underWay = new Set<string>()

/** Runs what spends money. */
export async function noted<Result>(send: () => Promise<Result>) {
  const page = location.pathname
  underWay.add(page)
  setStorageItem(page, true, prefix, { lifetime })
  try {
    return await send()
  } finally {
    underWay.delete(page)
    removeStorageItem(page, prefix)
  }
}

export const cutOffText = () =>
  t('Прошлый заказ с этой страницы остался без ответа и мог быть принят. Проверьте это, прежде чем заказывать ещё раз')

/** Whether the last order was cut off. It is told only once: who presses again wants another. */
export async function wasCutOff() {
  const page = location.pathname
  if (underWay.has(page) || !(await getStorageItem(page, prefix))) return false
  removeStorageItem(page, prefix)
  return true
}
