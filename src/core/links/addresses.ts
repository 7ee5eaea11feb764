/** An address as the browser reads it, which drops tabs and line breaks and turns "\" into "/"; nothing when it is none. */
export function parseAddress(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base)
  } catch {
    return undefined
  }
}

/** On iPhones the app's pages are "capacitor://…", while everybody else names them with "https://…". */
const isOwn = (url: URL) =>
  url.host === location.host &&
  (url.protocol === location.protocol || (url.protocol === 'https:' && !location.protocol.startsWith('http')))

/** The address of a page of this panel, from its path on; nothing for other sites and other kinds of address. */
export function ownPath(address: string) {
  const url = parseAddress(address, location.href)
  return url && isOwn(url) ? url.pathname + url.search + url.hash : undefined
}

/** A page's path as counters and logs may know it: the token of an identity operation opens somebody's passport. */
export const publicPath = (path = location.pathname) => path.replace(/^(\/domains\/esia\/[^/]+)\/.*/, '$1')

/**
 * The one test for an address that came from outside, before it becomes a link, a form's action or a window's page: the
 * full address when it is an http(s) one, nothing for `javascript:`, `data:` and every other kind. A path counts as a page
 * of this panel. Use what is returned, not what was given.
 */
export function webAddress(address: string | null | undefined): string | undefined {
  const url = address?.trim() ? parseAddress(address, location.href) : undefined
  return url && (url.protocol === 'https:' || url.protocol === 'http:' || isOwn(url)) ? url.href : undefined
}

/**
 * For a link whose address came from outside: `<a v-bind="linkAttributes(banner.link)">`. A page of the panel opens in
 * place, another site beside it; what is no web address leads nowhere.
 */
export function linkAttributes(address: string | null | undefined): LinkAttributes | undefined {
  const href = webAddress(address)
  if (!href) return undefined
  const path = ownPath(href)
  // A path that begins with two slashes would be read as another site.
  return path && !path.startsWith('//') ? { href: path } : { href, target: '_blank', rel: 'noopener' }
}

interface LinkAttributes {
  href: string
  target?: string
  rel?: string
}
