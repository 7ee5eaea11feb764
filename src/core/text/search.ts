/** A text as searches compare it: "счёт" is written "счет" as often, and a Mac writes "й" as two signs, which nobody can type. */
export const toSearchText = (text: string) => text.normalize().toLowerCase().replaceAll('ё', 'е') // ru only

/** Whether the text holds what stands in a search field, whose clear button makes it null. */
export const matchesSearch = (text: string | undefined, typed: string | null | undefined) =>
  toSearchText(text ?? '').includes(toSearchText(typed ?? '').trim())
