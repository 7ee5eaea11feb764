/** A name for a chip or a menu's row. The middle goes: names differ at their beginning and in their zone. */
export function truncateDomainText(name: string, isWide: boolean) {
  const [head, tail] = isWide ? [39, 20] : [17, 10]
  return name.length > head + tail + 1 ? `${name.slice(0, head)}…${name.slice(-tail)}` : name
}
