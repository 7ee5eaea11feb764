/** What a call often asks of the transport. */
import type { RequestOptions } from '@/service-definitions/request'
import { lineDelay } from './http'

/**
 * For what a page can do without: a count, a hint. It is given up early and fails alone; its own place says that
 * it is missing, and nothing else waits for it. On a slow line it gets longer, or it would always be missing.
 */
export const spareOptions = (): RequestOptions => ({ timeout: Math.max(5_000, 2 * lineDelay()) })

/** For a change that no cached reply shows: the cache of every tab stays. */
export const noInvalidateOptions = (): RequestOptions => ({ invalidateCache: false })

/** In ms. Older statistics would pass for today's. */
const longestKept = 3_600_000

/** For a read that travels as POST and may be answered from the cache; `clearApiCache({ extraCacheKey: key })` drops its replies. */
export const cacheableOptions = (key: string): RequestOptions => ({
  cacheable: true,
  clientCacheable: { storageCacheTtl: longestKept },
  invalidateCache: false,
  backgroundInvalidateCache: true,
  extraCacheKey: key,
})

/** Asks the back end itself, as an editor must before it saves a whole list. */
export const noCacheOptions = (): RequestOptions => ({ disableCache: true })

/** A read past the cache that leaves the cache as it is, also when it travels as POST. */
export const freshReadOptions = (): RequestOptions => ({ ...noCacheOptions(), ...noInvalidateOptions() })

/**
 * For a look-up after a lost reply. What has nothing in it proves nothing: taken for an empty list, it would tell as deleted
 * what is still there and paid for.
 */
export const lookUpOptions = (): RequestOptions => ({ ...freshReadOptions(), share: false, refusesEmpty: true })
