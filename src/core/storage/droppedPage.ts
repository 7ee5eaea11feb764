/**
 * A phone may drop the page while its owner pays in his bank's app, and loads it anew when he is back. What he has to hear of
 * then is noted in this tab's own storage, and found by the page that is loaded at the same address.
 */
import { quietly } from './storageAdapter'

const keyOf = (name: string) => `zorun-dropped-${name}`

export const noteForReload = (name: string, value: unknown) =>
  void quietly(() => sessionStorage.setItem(keyOf(name), JSON.stringify({ page: location.pathname, value })))

function wasLoadedHere() {
  const [load] = performance.getEntriesByType('navigation')
  return load !== undefined && new URL(load.name).pathname === location.pathname
}

const taken = new Set<string>()

/** Only once: all that is noted later is this page's own. */
export function takeNoted<Value>(name: string): Value | undefined {
  if (taken.has(name)) return undefined
  taken.add(name)
  const noted = quietly(
    () => JSON.parse(sessionStorage.getItem(keyOf(name)) ?? 'null') as { page: string; value?: Value } | null,
  )
  noteForReload(name, undefined)
  return noted?.page === location.pathname && wasLoadedHere() ? noted.value : undefined
}
