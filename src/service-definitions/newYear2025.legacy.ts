/** The rankings of the New Year 2025 campaign, kept by the older panel. */
import { asRead, defineService, panel, type Empty } from './defineService'

/** The customer's own standing; amounts are roubles. */
export interface NewYear2025PromoInfo {
  nickname?: string
  promo_plan?: string
  promo_balance?: number
  amount_to_next_rank?: number
  /** Of the way to the next place. */
  percentage?: number
  rank?: number
}

export interface NewYear2025Participant {
  rank: number
  nickname: string
  /** How many share the place. */
  players_number: number
}

interface Ranking {
  data?: Record<string, NewYear2025Participant>
  leaderboard_members?: number
}

export interface Leaderboards {
  customer?: { hosting?: NewYear2025PromoInfo; partner?: NewYear2025PromoInfo }
  hosting?: Ranking
  partner?: Ranking
}

export class NewYear2025ServiceHttpClient extends defineService('legacy.NewYear2025ServiceHttpClient', {
  getLeaderboards: panel<Empty, { result?: Leaderboards }>('main', 'ny_2025_get_leaderboards', asRead.defaults),
}) {}
