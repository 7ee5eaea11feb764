/**
 * A phone may drop the page while its owner pays in his bank's app, and loads it anew when he is back. What he has to hear of
 * then is noted in this tab's own storage, and found by the page that is loaded at the same address for the same account.
 */
import { quietly } from '@/core/storage/storageAdapter'
import { useAuthStore } from './auth'

const keyOf = (name: string) => `zorun-dropped-${name}`
const placeOfPage = () => `${useAuthStore().getPageAccount()} ${location.pathname}`

export const noteForReload = (name: string, value: unknown) =>
  void quietly(() => sessionStorage.setItem(keyOf(name), JSON.stringify({ place: placeOfPage(), value })))
export const forgetNoted = (name: string) => void quietly(() => sessionStorage.removeItem(keyOf(name)))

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
    () => JSON.parse(sessionStorage.getItem(keyOf(name)) ?? 'null') as { place: string; value: Value } | null,
  )
  forgetNoted(name)
  return noted?.place === placeOfPage() && wasLoadedHere() ? noted.value : undefined
}
