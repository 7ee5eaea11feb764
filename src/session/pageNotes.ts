/**
 * What a page had begun when it went: an order on its way, an open payment. Its customer may have pressed "reload", or his phone
 * has dropped the page while he paid in the bank's app. The next page of the same account finds the note and tells him.
 */
import { ifSoon } from '@/core/async/ifSoon'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { generateUuid } from '@/core/uuid'
import { useAuthStore } from './auth'
import { useCustomerStore } from './customer'

interface Note {
  value: unknown
  page: string
}

const prefix = 'page-note'

/** Not every session says whose it is. */
const keyOf = (name: string) => `${name} ${useAuthStore().getPageAccount() ?? useCustomerStore().customer.getLogin()}`

const thisPage = `zorun-page-${generateUuid()}`
let isLocked = false
/** The browser frees the lock once the page is gone. */
function lockPage() {
  if (!isLocked) navigator.locks?.request(thisPage, () => new Promise(() => {})).catch(() => {})
  isLocked = true
}
/** A page that has just been left may hold its lock for a moment longer. */
const isGone = (page: string) =>
  !navigator.locks ||
  ifSoon(
    navigator.locks.request(page, () => true).catch(() => true),
    2_000,
  )

/** In ms. */
const longestReload = 30_000
let reloadedAt = -longestReload
window.addEventListener('beforeunload', () => (reloadedAt = performance.now()))
// The page has stayed: it was a link to a mail program, or a download.
for (const type of ['pointerdown', 'keydown'])
  window.addEventListener(type, () => (reloadedAt = -longestReload), { capture: true, passive: true })

/** This page's own notes: whether what has written them is still there. */
const own = new Map<string, () => boolean>()

/**
 * `isHere`: whether what has begun this still stands on the page, and so tells of it by itself. `lifetime` is in seconds. The
 * result takes the note back.
 */
export function leaveNote(name: string, value: unknown, isHere: () => boolean, lifetime: number) {
  lockPage()
  const key = keyOf(name)
  own.set(key, isHere)
  setStorageItem(key, { value, page: thisPage } satisfies Note, prefix, { lifetime, tags: [StorageTag.KEPT] })
  function forget() {
    if (own.get(key) !== isHere) return // a newer one stands there
    own.delete(key)
    removeStorageItem(key, prefix)
  }
  // What a page tells after a press of "reload" nobody reads: the note has to stay for the next page, unless none comes.
  return () => void (performance.now() - reloadedAt < longestReload ? setTimeout(forget, longestReload) : forget())
}

/** What has gone with its page, or with its part of this page. It is told once. */
export async function takeNote<Value>(name: string) {
  const key = keyOf(name)
  const note = await getStorageItem<Note>(key, prefix)
  if (!note || !(note.page === thisPage ? !own.get(key)?.() : await isGone(note.page))) return undefined
  dropNote(name)
  return note.value as Value
}

/** Done since: there is nothing to tell any more. */
export function dropNote(name: string) {
  own.delete(keyOf(name))
  removeStorageItem(keyOf(name), prefix)
}
