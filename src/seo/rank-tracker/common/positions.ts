/** What the screens make of position histories, which begin with the newest day. A smaller position is the better one. */
import { dayMs } from '@/core/constants'
import { providerNow } from '@/core/transport/serverClock'
import type { PositionPoint, TrackedDomain, TrackedKeyword } from '@/service-definitions/rankTracker.v1'
import { roundTo } from '@/uikit/text/formatters'

export type Direction = 'up' | 'down' | 'neutral'
export interface PositionChange {
  change: number | '—'
  direction: Direction | 'hide'
}

const week = 7
const unknown: PositionChange = { change: '—', direction: 'hide' }

/** A word that was never checked may have null for a history. */
export const lastWeek = (history?: PositionPoint[]) => history?.slice(0, week) ?? []

/** The newest day that was checked. What has dropped out of the results since has no position any more. */
export const latestPoint = (history?: PositionPoint[]) => history?.find(({ was_tracked }) => was_tracked)
export const latestPosition = (history?: PositionPoint[]) => latestPoint(history)?.position || undefined

function between(newest?: number, oldest?: number): PositionChange {
  if (!newest || !oldest) return unknown
  if (newest === oldest) return { change: 0, direction: 'neutral' }
  return { change: roundTo(Math.abs(oldest - newest), 2), direction: newest < oldest ? 'up' : 'down' }
}

export function keywordPositionChange(days: PositionPoint[]): PositionChange {
  const [newest, oldest] = [days[0], days.at(-1)]
  const isComparable = days.length > 1 && days.every((day) => day.was_tracked)
  if (!isComparable || newest?.out_of_bounds || oldest?.out_of_bounds) return unknown
  return between(newest?.position, oldest?.position)
}

/** How many keywords went which way; nothing while none can be compared. */
export function weeklyMoves(keywords: TrackedKeyword[]) {
  const directions = keywords.map(({ positions }) => {
    const days = lastWeek(positions)
    const [newest, oldest] = [latestPoint(days), days.at(-1)]
    if (days.length < 2 || !newest || !oldest?.was_tracked || !(newest.position || oldest.position)) return 'hide'
    // What isn't in the results stands below all that is.
    return between(newest.position || Infinity, oldest.position || Infinity).direction
  })
  if (directions.every((direction) => direction === 'hide')) return []
  return (['up', 'down', 'neutral'] as const)
    .map((direction) => ({
      direction,
      change: directions.filter((own) => (own === 'hide' ? 'neutral' : own) === direction).length,
    }))
    .filter(({ change }) => change)
}

/** The share of keywords that stand at `level` or above, in percent. */
export function shareInTop(keywords: TrackedKeyword[], level: number) {
  const inTop = keywords.filter(({ positions }) => (latestPosition(positions) ?? Infinity) <= level)
  return keywords.length ? Math.round((inTop.length * 100) / keywords.length) : 0
}

export const isBeingChecked = (keywords: TrackedKeyword[]) =>
  keywords.some((keyword) => keyword.is_keyword_tracking_processing)

export const awaitsPositions = ({ metrics }: TrackedDomain) =>
  Boolean(metrics?.total_keywords) && !metrics?.positions?.some(({ was_tracked }) => was_tracked)

/** The figures of a domain's row in the list. */
export function summarizeDomain(domain: TrackedDomain, now = providerNow()) {
  const days = lastWeek(domain.metrics?.positions)
  const tracked = days.filter(({ was_tracked }) => was_tracked)
  const isNew = Date.parse(domain.created_at ?? '') > now - 6 * dayMs
  const hasWholeWeek = tracked.length === week
  return {
    isCollecting: awaitsPositions(domain) && (!days.length || isNew),
    average: latestPosition(domain.metrics?.positions),
    isOutOfRange: tracked.some(({ out_of_bounds }) => out_of_bounds),
    hasWholeWeek,
    weekly: hasWholeWeek ? between(tracked[0]?.position, tracked.at(-1)?.position) : unknown,
  }
}
