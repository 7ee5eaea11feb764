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

const byName = (_: string, value: unknown) =>
  value && typeof value === 'object' && !Array.isArray(value)
    ? Object.fromEntries(Object.entries(value).sort(([one], [other]) => one.localeCompare(other)))
    : value

/** Whatever the order of their fields. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one, byName) === JSON.stringify(other, byName)

/** What was changed elsewhere comes into the parts that the customer has not touched. */
export function follow<Parts extends object>(edited: Parts, before: Parts, now: Parts) {
  for (const part of Object.keys(now) as (keyof Parts)[])
    if (isSame(edited[part], before[part]) && !isSame(before[part], now[part])) edited[part] = now[part]
}
