import { sum } from '../nodes/figures'

/** The groups' node counts for a network with room for `max`. Every group keeps a node, so they may still not fit. */
export function redistribute(counts: number[], max: number) {
  let excess = sum(counts) - max
  if (excess <= 0) return counts
  if (counts.every((count) => count === counts[0]) && max % counts.length === 0)
    return counts.map(() => max / counts.length)

  const fitted = [...counts]
  for (const index of [...counts.keys()].sort((one, other) => counts[other] - counts[one])) {
    const taken = Math.min(Math.max(0, counts[index] - 1), excess)
    fitted[index] -= taken
    excess -= taken
  }
  return fitted
}
