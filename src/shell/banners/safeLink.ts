import { ownPath, parseAddress } from '@/core/links/addresses'

/** The address that comes with a banner leads into the panel or to an https page; scripts and odd schemes lead nowhere. */
export function safeLink(link: string | undefined) {
  if (!link) return undefined
  const inside = ownPath(link)
  if (inside) return inside
  const outside = parseAddress(link)
  return outside?.protocol === 'https:' ? outside.href : undefined
}
export const opensWindow = (link: string) => link.startsWith('https:')
