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

/** For a change that was agreed to before another device made its own: 3 nodes become 5, but from 8 it would lose 3. */
export const overtaken = () => new AppError(t('Конфигурацию тем временем изменили. Проверьте изменения и повторите'))
