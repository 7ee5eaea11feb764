import { defineStore } from 'pinia'
import { deleteCookie, readAllCookies, writeCookie } from './cookies'
import { isNative } from '../native/native'
import { removeStorageItem, setStorageItem } from './storage'
import { generateUuid } from '../uuid'

interface TabEvent {
  name: string
  data?: unknown
}

type Handler = (data: unknown) => void

const masterCookie = '_master_tab_uuid'
const prefix = 'TabService'

/**
 * Keeps the panel's tabs in one browser in step. The tab that the customer looked at last is the master: the others follow
 * what it announces, and it ignores them. Events travel as writes to the local storage, which a browser tells to every
 * tab but the writing one. A phone has one page only.
 */
export const useTabStore = defineStore('tab', () => {
  const own = generateUuid()
  const listeners = new Set<{ name: string; handler: Handler; asMaster: boolean }>()

  const master = () => readAllCookies().get(masterCookie)
  const isMaster = () => master() === own
  const claim = () => void (isMaster() || writeCookie(masterCookie, own))
  const claimIfVisible = () => void (document.visibilityState === 'visible' && claim())

  function send(key: string, text: string) {
    setStorageItem(key, text, prefix)
    removeStorageItem(key, prefix)
  }

  function listen(name: string, handler: Handler, asMaster: boolean) {
    const listener = { name, handler, asMaster }
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }

  function release() {
    if (!isMaster()) return
    void deleteCookie(masterCookie) // first, or the others still find a master and none takes over
    send('unload_master_tab', own)
  }

  function follow({ key, newValue }: StorageEvent) {
    if (!newValue) return
    if (key === `${prefix}_unload_master_tab` && !master()) claim()
    if (key === `${prefix}_sync`) deliver(newValue)
  }

  function deliver(entry: string) {
    let event: TabEvent
    try {
      const { value } = JSON.parse(entry) as { value: unknown }
      if (typeof value !== 'string') return
      event = JSON.parse(value)
    } catch (error) {
      console.error('[TabStore] An event of another tab is damaged:', error)
      return
    }
    const leads = isMaster()
    for (const { name, handler, asMaster } of listeners)
      if (name === event.name && asMaster === leads) handler(event.data)
  }

  if (!isNative()) {
    window.addEventListener('storage', follow)
    document.addEventListener('visibilitychange', claimIfVisible)
    // Of two windows side by side both are visible; the one in use leads.
    window.addEventListener('focus', claim)
    window.addEventListener('pagehide', release)
    window.addEventListener('pageshow', claimIfVisible)
    claimIfVisible()
  }

  return {
    currentTabIsMaster: async () => isMaster(),
    /** The result ends the subscription. */
    subscribe: (name: string, handler: Handler) => listen(name, handler, false),
    /** For the little that the master must not ignore; called only while this tab is the master. */
    subscribeAsMaster: (name: string, handler: Handler) => listen(name, handler, true),
    /** Tells the other tabs. */
    syncEvent: (event: TabEvent) => void (isNative() || send('sync', JSON.stringify(event))),
  }
})
