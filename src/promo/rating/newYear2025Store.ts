/*
 * Loads the leaderboards of the promo once for both rankings and cuts out the part that belongs to
 * one of them.
 */
import { createServiceClient } from '@/core/transport/clients'
import { NewYear2025ServiceHttpClient, type Leaderboards } from '@/service-definitions/newYear2025.legacy'
import { defineTopicStore } from '@/session/topicStore'

export type RankingName = 'hosting' | 'partner'

export const useNewYear2025Store = defineTopicStore('new-year-2025', (topic) => {
  const service = createServiceClient(NewYear2025ServiceHttpClient)
  const boards = topic.resource({
    empty: (): Leaderboards => ({}),
    read: async (options) => (await service.getLeaderboards({}, options))?.result ?? {},
  })

  return {
    boards,
    loadPromoInfo: () => boards.load(),
    // Where a board is missing, the list is empty, the count 0 and promoInfo undefined. Called
    // inside a computed, it follows the boards as they load.
    rankingOf: (name: RankingName) => ({
      participants: Object.values(boards.data[name]?.data ?? {}),
      participantsCount: boards.data[name]?.leaderboard_members ?? 0,
      promoInfo: boards.data.customer?.[name],
    }),
  }
})
