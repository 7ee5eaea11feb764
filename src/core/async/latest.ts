/**
 * Only the newest request may write. `const isNewest = requests.begin()` before asking, `if (isNewest())` before using the
 * answer; `drop()` turns away whatever is still on its way.
 */
export function latest() {
  let newest = 0
  return {
    begin() {
      const own = ++newest
      return () => own === newest
    },
    drop: () => void newest++,
  }
}
