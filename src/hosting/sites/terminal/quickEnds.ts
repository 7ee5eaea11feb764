const quick = 5_000
const allowed = 3

/** Call the result whenever a session ends: true at the third in a row that ended within seconds of the one before. */
export function countQuickEnds() {
  let count = 0
  let last = 0
  return () => {
    const now = Date.now()
    count = now - last < quick ? count + 1 : 1
    last = now
    if (count < allowed) return false
    count = 0
    return true
  }
}
