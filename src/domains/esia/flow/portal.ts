import type { LocationQuery } from 'vue-router'
import { parseAddress } from '@/core/links/addresses'

/** Whoever goes there types the password of his state account: https only, or a page of the panel's own host. */
export function portalAddress(address: string | undefined) {
  const url = address ? parseAddress(address) : undefined
  const isOwn = url?.protocol === location.protocol && url.origin === location.origin
  return url?.protocol === 'https:' || isOwn ? url.href : undefined
}

/** What the portal's return carries. Each value is a text, or absent. */
export function readReturn(query: LocationQuery) {
  const text = (name: string) => [query[name]].flat()[0] || undefined
  const error = text('error')
  return { state: text('state'), code: text('code'), error, error_description: error && text('error_description') }
}
