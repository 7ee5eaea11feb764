/** The order that the customer gives to pinned items and projects. */
import { generateKeyBetween } from 'fractional-indexing'
import type { RankUpdate } from '@/service-definitions/cloudProtected.v1'
import type { Fields } from './listLanguage'

/** An empty rank is an open end. Ours are the fractions of the library's keys, so that "Z" and "a" are ranks too. */
export function rankBetween(after = '', before = '') {
  const [low, high] = [after, before].map((rank) => rank.replace(/0+$/, ''))
  return generateKeyBetween(`a0${low}`, high > low ? `a0${high}` : 'a1').slice(2)
}

export interface Pinnable {
  ui_pinned?: boolean
  ui_pin_changed_at?: string
  display_rank?: string
}

export const pinFields: Fields<Pinnable> = {
  ui_pinned: (item) => item.ui_pinned,
  display_rank: (item) => item.display_rank,
  'display_rank.pin': (item) => item.display_rank,
}

/** For an item that is pinned from the start. */
export const pinnedAt = (display_rank?: string): Pinnable => ({
  ui_pinned: true,
  ui_pin_changed_at: new Date().toISOString(),
  display_rank,
})

export function setPinned(item: Pinnable, isPinned = false, after?: string, before?: string) {
  item.ui_pinned = isPinned
  item.ui_pin_changed_at = new Date().toISOString()
  item.display_rank = isPinned ? rankBetween(after, before) : undefined
}

/** Gives the reply of a rank update. */
export function move(item: { display_rank?: string }, { after_rank, before_rank }: RankUpdate) {
  item.display_rank = rankBetween(after_rank, before_rank)
  return { display_rank: item.display_rank }
}
