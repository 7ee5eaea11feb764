const quick = 5_000
const allowed = 3

/** Tells a shell that ends right after its start. The wait for its session, however long, does not count as its life. */
export function countQuickEnds() {
  let count = 0
  let startedAt = 0
  return {
    noteStart: () => void (startedAt = Date.now()),
    /** True at the third session in a row that has ended within seconds. */
    noteEnd() {
      count = Date.now() - startedAt < quick ? count + 1 : 0
      if (count < allowed) return false
      count = 0
      return true
    },
  }
}
