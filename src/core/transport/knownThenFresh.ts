import type { RequestOptions } from '@/service-definitions/request'

/**
 * Shows at once what an earlier visit has left in the cache, which may be a day old, and then what the back end says now.
 * Fails only with the second, and then the first stays.
 *
 *     await knownThenFresh((options) => service.getList({}, options), ({ account }) => (accounts.value = account ?? []))
 */
export async function knownThenFresh<Reply>(
  ask: (options: RequestOptions) => Promise<Reply>,
  apply: (reply: Reply) => void,
) {
  let isFresh = false
  // Without a kept reply this one joins the request below.
  ask({ backgroundInvalidateCache: false }).then(
    (known) => isFresh || apply(known),
    () => {},
  )
  const fresh = await ask({ disableCache: true })
  isFresh = true
  apply(fresh)
}
