import { nextTick } from 'vue'
import { isSame } from '@/core/changes/edits'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'

export interface Change {
  name: string
  from?: string
  to?: string
}

/** The lines that differ under their heading; nothing where none does. */
export function changesUnder(heading: string, lines: [name: string, from: unknown, to: unknown][]): Change[] {
  const changed = lines
    .map(([name, from, to]) => ({ name, from: String(from || '—'), to: String(to || '—') }))
    .filter(({ from, to }) => from !== to)
  return changed.length ? [{ name: heading }, ...changed] : []
}

/** What was changed elsewhere comes into the parts that the customer has not touched. */
export function follow<Parts extends object>(edited: Parts, before: Parts, now: Parts) {
  for (const part of Object.keys(now) as (keyof Parts)[])
    if (isSame(edited[part], before[part]) && !isSame(before[part], now[part])) edited[part] = now[part]
}

/**
 * An order's `before`. Another device may have made changes since the customer agreed to these: 3 nodes become 5, but from 8
 * three would go. So the record is read anew, and he has to see what his change comes to now. `agreed` is what the question
 * showed as it opened: news may have changed it under his hand.
 */
export const stillAgreed = (changes: () => Change[], reload: () => Promise<unknown>, agreed?: Change[]) => async () => {
  const before = agreed ?? changes()
  await reload()
  await nextTick()
  agreed &&= changes()
  if (changes().length && !isSame(before, changes()))
    throw new AppError(t('Конфигурацию тем временем изменили. Проверьте изменения и повторите'))
  return true
}
