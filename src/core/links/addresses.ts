/** An address as the browser reads it, which drops tabs and line breaks and turns "\" into "/"; nothing when it is none. */
export function parseAddress(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base)
  } catch {
    return undefined
  }
}

/** The address of a page of this panel, from its path on; nothing for other sites and other kinds of address. */
export function ownPath(address: string) {
  const url = parseAddress(address, location.href)
  return url?.origin === location.origin ? url.pathname + url.search + url.hash : undefined
}
