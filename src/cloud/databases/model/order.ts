/** A sorted copy, in the plain order of the characters' codes. */
export const byCharacters = <Item>(items: readonly Item[], textOf: (item: Item) => string | undefined) =>
  [...items].sort((a, b) => {
    const [left, right] = [textOf(a) ?? '', textOf(b) ?? '']
    return Number(left > right) - Number(left < right)
  })
