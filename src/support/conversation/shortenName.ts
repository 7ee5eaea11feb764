const longest = 10

/** "screenshot-of-the-error.png" fits a chip as "screenshot....png". */
export function shortenName(name: string) {
  const [, base = name, extension = ''] = /^(.*)(\.[^.]*)$/s.exec(name) ?? []
  return (base.length > longest ? `${base.slice(0, longest)}...` : base) + extension
}
