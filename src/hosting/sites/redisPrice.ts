import { useRedisStore } from '@/addons'

/** What a day of the smallest Redis service costs, in roubles. */
export const lowestRedisPrice = () => Math.min(...useRedisStore().planList.map(({ cost }) => cost))
