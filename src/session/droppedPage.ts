/**
 * A phone may drop the page while its owner pays in his bank's app, and loads it anew when he is back. What he has to hear of
 * then is noted in this tab's own storage, and found by the page that is loaded at the same address for the same account.
 */
import { ifSoon } from '@/core/async/ifSoon'
import { isNative } from '@/core/native/native'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { quietly } from '@/core/storage/storageAdapter'
import { generateUuid } from '@/core/uuid'
import { useAuthStore } from './auth'
import { useCustomerStore } from './customer'
import { onCustomerLeft } from './topicStore'

interface Note {
  place: string
  value: unknown
  page: string
  since: number
}

const keyOf = (name: string) => `zorun-dropped-${name}`
/** The page's address, and whose page it is. Not every session says so itself. */
export const placeOfPage = () =>
  `${useAuthStore().getPageAccount() ?? useCustomerStore().customer.getLogin()} ${location.pathname}`

const thisPage = keyOf(generateUuid())
let isLocked = false
/** The browser frees the lock once the page is gone. */
function lockPage() {
  if (!isLocked) navigator.locks?.request(thisPage, () => new Promise(() => {})).catch(() => {})
  isLocked = true
}
/** A page that has just been left may hold its lock for a moment longer. */
const isGone = async (page: string) =>
  page === thisPage || // its customer had to sign in again
  !navigator.locks ||
  ifSoon(
    navigator.locks.request(page, () => true).catch(() => true),
    5_000,
  )

/** In ms. */
const longestReload = 30_000
let reloadedAt = -longestReload
window.addEventListener('beforeunload', () => (reloadedAt = performance.now()))
/**
 * On a slow line the old page goes on for some time after a press of "reload". What it tells then nobody reads, so its notes
 * have to stay for the new page, unless none comes.
 */
export function onceSeen(forget: () => void) {
  if (performance.now() - reloadedAt < longestReload) setTimeout(forget, longestReload)
  else forget()
}

/** The phone app that was killed starts at its first page, with a new storage of the tab: it keeps the notes itself. */
const killed = 'killed'

export function noteForReload(name: string, value: unknown) {
  lockPage()
  const note: Note = { place: placeOfPage(), value, page: thisPage, since: Date.now() }
  quietly(() => sessionStorage.setItem(keyOf(name), JSON.stringify(note)))
  if (isNative()) setStorageItem(name, note, killed, { lifetime: 86_400, tags: [StorageTag.KEPT] })
}
export function forgetNoted(name: string) {
  quietly(() => sessionStorage.removeItem(keyOf(name)))
  if (isNative()) removeStorageItem(name, killed)
}

async function findKilled(name: string) {
  const note = isNative() ? await getStorageItem<Note>(name, killed) : null
  const ownerOf = (place: string) => place.split(' ')[0]
  return note && ownerOf(note.place) === ownerOf(placeOfPage()) ? note : undefined
}

/** Or where the session had ended, and the customer has come back through the sign-in. */
function wasLoadedHere() {
  const [load] = performance.getEntriesByType('navigation')
  return load !== undefined && [location.pathname, '/login'].includes(new URL(load.name).pathname)
}

/** In ms. A session that has ended takes the page to the sign-in before anybody has read what it tells. */
const shortestReading = 5_000
const taken = new Set<string>()

function take(name: string) {
  if (taken.has(name)) return undefined
  taken.add(name)
  const read = () => quietly(() => sessionStorage.getItem(keyOf(name)))
  const text = read()
  const timer = setTimeout(() => read() === text && forgetNoted(name), shortestReading)
  const stopListening = onCustomerLeft(() => {
    stopListening()
    clearTimeout(timer)
    taken.delete(name)
  })
  const note = quietly(() => JSON.parse(text ?? 'null') as Note | null)
  return note?.place === placeOfPage() && (note.page === thisPage || wasLoadedHere()) ? note : undefined
}

/** Only once a session: all that is noted later is this page's own. */
export const takeNoted = <Value>(name: string) => take(name)?.value as Value | undefined

const doneElsewhere = 'done'
/** Tabs that were dropped at this address have nothing to tell any more. */
export const settleNoted = (name: string) =>
  setStorageItem(`${name} ${placeOfPage()}`, Date.now(), doneElsewhere, { lifetime: 86_400 })

/** What failed with its page. Not so if the page lives on: a tab that is duplicated begins with a copy of its notes. */
export async function takeFailed<Value>(name: string) {
  const isFirst = !taken.has(name)
  const note = take(name) ?? (isFirst ? await findKilled(name) : undefined)
  if (!note || !(await isGone(note.page))) return undefined
  const settled = await getStorageItem<number>(`${name} ${note.place}`, doneElsewhere)
  return (settled ?? 0) > note.since ? undefined : (note.value as Value)
}
