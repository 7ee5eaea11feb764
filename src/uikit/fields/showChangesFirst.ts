import { nextTick } from 'vue'
import { isSame } from '@/core/changes/edits'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'

/**
 * Before an order with data copied from a saved record: `update` reads that anew. If what `read` gives has changed with it, the
 * customer sees it on the screen and presses again.
 */
export async function showChangesFirst<Data>(read: () => Data, update: () => Promise<unknown>) {
  const seen = JSON.parse(JSON.stringify(read())) as Data
  await update()
  await nextTick()
  if (!isSame(seen, read())) throw new AppError(t('Данные тем временем изменили. Проверьте их и повторите'))
}
