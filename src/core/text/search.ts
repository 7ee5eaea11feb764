/** A text as searches compare it: "счёт" is written "счет" as often, and a Mac writes "й" as two signs, which nobody can type. */
export const toSearchText = (text: string) => text.normalize().toLowerCase().replaceAll('ё', 'е') // ru only

/** Whether the text holds what stands in a search field, whose clear button makes it null. */
export const matchesSearch = (text: string | undefined, typed: string | null | undefined) =>
  toSearchText(text ?? '').includes(toSearchText(typed ?? '').trim())

/**
 * Where an entry holds what is typed. Names are often pasted with a blank behind them. One alone finds nothing, or Tab would choose
 * the first entry. "ё" is no "е" here: two domains may differ in nothing else.
 */
export function findTyped(entry: string, typed: string): number | [number, number] {
  const wanted = typed.trim().toLowerCase()
  const start = wanted ? entry.toLowerCase().indexOf(wanted) : -1
  return start < 0 ? -1 : [start, start + wanted.length]
}
