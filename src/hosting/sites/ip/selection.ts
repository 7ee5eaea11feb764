/** What the customer has done to a set of ids. It can be laid over a set that has changed elsewhere meanwhile. */
export interface SelectionChange {
  added: string[]
  removed: string[]
}
export interface Choice {
  value: string
  title: string
}

export const findChange = (before: string[], after: string[]): SelectionChange => ({
  added: after.filter((id) => !before.includes(id)),
  removed: before.filter((id) => !after.includes(id)),
})

export const applyChange = (ids: string[], { added, removed }: SelectionChange) => [
  ...new Set([...ids.filter((id) => !removed.includes(id)), ...added]),
]
