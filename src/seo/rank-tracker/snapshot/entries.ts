import type { SearchSnapshotEntry } from '@/service-definitions/rankTracker.v1'

/** Whose result a snapshot points at. */
export type Side = 'user' | 'competitor'

const entities = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#x27;': "'", '&#x60;': '`' }

/** The ampersand first: some texts arrive escaped twice. The result is text, never markup. */
export const decodeEntities = (text = '') =>
  Object.entries(entities).reduce((decoded, [entity, sign]) => decoded.replaceAll(entity, sign), text)

const normalize = (url = '') => url.trim().replace(/\/+$/, '').toLowerCase()

export const isHighlighted = (entry: SearchSnapshotEntry, side: Side, url?: string) =>
  side === 'competitor' ? normalize(entry.url) === normalize(url) : Boolean(entry.is_user_domain)
