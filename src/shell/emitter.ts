import type { Socket } from 'socket.io-client'
import { getCurrentScope, onScopeDispose } from 'vue'
import { deleteCookie, readAllCookies, writeCookie } from '@/core/storage/cookies'
import { quietly } from '@/core/storage/storageAdapter'
import { generateUuid } from '@/core/uuid'
import { useAuthStore } from '@/session/auth'
import { originOf, settings } from '@/config'

/** Something has happened to the customer's services: `vps.start`, `helpdesk.reply` … */
export interface LiveEvent {
  name: string
  payload: unknown
}
type Listener = (event: LiveEvent) => void
type Message = ['sync-event', LiveEvent] | ['sign-in' | 'set-master-tab' | 'unset-master-tab']

/**
 * The name of an event of the panel's own: others may have been missed, so whoever shows what they tell of asks anew. The
 * provider repeats none, and a reboot that has ended unheard would go on for ever.
 */
export const missedEvents = 'emitter.missed'

/** In ms. A tab that was hidden for longer may have been frozen, as phones do. */
const shortlyHidden = 5_000
/** In ms. Some offices' proxies let no websocket through: there the pages ask anew this often. */
const unconnectedPause = 30_000

/**
 * These cookies tell which tab holds the connection and whether it is up. The provider's other pages on this host read them
 * too, and take part by the messages "set-master-tab" and "unset-master-tab".
 */
const masterCookie = 'emitter_master_tab_uid'
const activeCookie = 'emitter_active'
const name = 'app:emitter'

/**
 * Live events by one connection a browser. The tab that became visible last is the master: it holds the socket and hands
 * every event on to the others. Mastership is a lock of the browser: a visible tab takes it over, and when the master
 * closes, or crashes, it passes to one tab of those that wait.
 */
function createEmitter() {
  const tabId = generateUuid()
  /** Absent where the browser keeps nothing of this site: the sign-in page must still open, to say so. */
  const channel = quietly(() => new BroadcastChannel(name))
  const listeners = new Set<Listener>()
  let socket: Socket | undefined
  let isStarted = false
  let asking: ReturnType<typeof setInterval> | undefined
  /** Gives the mastership up. Defined while this tab has it. */
  let resign: (() => void) | undefined
  /** Ends the wait for the mastership. */
  let waiting: AbortController | undefined
  let hiddenAt = Date.now()
  const isVisible = () => document.visibilityState === 'visible'

  function deliver(event: LiveEvent) {
    for (const listener of listeners) {
      try {
        listener(event)
      } catch (error) {
        reportError(error) // the other listeners and tabs get the event all the same
      }
    }
  }

  const tellOfGap = () => isStarted && isVisible() && deliver({ name: missedEvents, payload: undefined })

  /** Whether some tab of this browser is connected. */
  const isActive = () => readAllCookies().get(activeCookie) === '1'
  const markActive = (isConnected: boolean) => void writeCookie(activeCookie, isConnected ? '1' : '0')

  async function connect() {
    if (settings.emitterOrigin === 'off') return
    const { io } = await import('socket.io-client')
    if (socket || !resign) return
    const origin = originOf(settings.emitterOrigin)
    const opened = io(origin, { transports: ['websocket'], autoConnect: false, forceNew: true })
    socket = opened
    opened.on('zorun_event', ({ name, payload }: LiveEvent, acknowledge?: () => void) => {
      deliver({ name, payload })
      acknowledge?.()
      channel?.postMessage(['sync-event', { name, payload }])
    })
    opened.on('connect', async () => {
      markActive(true)
      opened.emit('login', { token: await useAuthStore().getToken() })
    })
    // After an outage not all customers' pages ask at the same moment.
    opened.io.on('reconnect', () => setTimeout(tellOfGap, Math.random() * 3_000))
    opened.on('disconnect', () => markActive(false))
    opened.on('connect_error', (error) => {
      markActive(false)
      console.error(`Error ${origin}`, error)
    })
    opened.connect()
  }

  function disconnect() {
    socket?.off()
    socket?.close()
    socket = undefined
  }

  function lead() {
    void writeCookie(masterCookie, tabId)
    channel?.postMessage(['set-master-tab'])
    void connect()
  }

  function reconnect() {
    if (!socket) return
    disconnect()
    void connect()
  }

  async function compete(how: 'take over' | 'wait') {
    waiting?.abort()
    const { signal } = (waiting = new AbortController())
    const beMaster = () =>
      new Promise<void>((resolve) => {
        if (signal.aborted) return resolve()
        resign = resolve
        lead()
      })
    let mayAskAgain = true
    try {
      await navigator.locks.request(name, how === 'wait' ? { signal } : { steal: true }, beMaster)
    } catch (error) {
      // Another tab has taken over, or this one no longer waits. Any other refusal would come again at once, for ever: a
      // page that is being left gets it in WebKit, which still runs the page's promises and would freeze the tab.
      mayAskAgain = error instanceof DOMException && error.name === 'AbortError'
    }
    if (signal.aborted) return
    resign = undefined
    disconnect()
    if (mayAskAgain) void compete('wait')
  }

  /** The provider's other pages read the cookies, which must not name a tab that is gone. */
  function clearCookies() {
    if (readAllCookies().get(masterCookie) !== tabId) return
    void deleteCookie(masterCookie)
    markActive(false)
    channel?.postMessage(['unset-master-tab'])
  }

  channel?.addEventListener('message', ({ data: [kind, event] }: MessageEvent<Message>) => {
    if (isStarted && kind === 'sync-event') deliver(event)
    if (kind === 'sign-in') reconnect()
    if (kind === 'set-master-tab' && readAllCookies().get(masterCookie) !== tabId) disconnect()
    if (kind === 'unset-master-tab' && resign && !socket) lead()
  })
  document.addEventListener('visibilitychange', () => {
    if (!isVisible()) return void (hiddenAt = Date.now())
    if (Date.now() - hiddenAt > shortlyHidden) tellOfGap()
    if (isStarted && !socket) void compete('take over')
  })
  window.addEventListener('pagehide', clearCookies)

  function start() {
    if (isStarted) return
    isStarted = true
    asking = setInterval(() => {
      if (isActive()) return
      if (socket?.active === false) socket.connect() // ended by the server: the library comes back only after a cut line
      tellOfGap()
    }, unconnectedPause)
    void compete(isVisible() ? 'take over' : 'wait')
  }

  function stop() {
    isStarted = false
    clearInterval(asking)
    waiting?.abort()
    resign?.()
    resign = undefined
    disconnect()
    clearCookies()
  }

  return {
    /** Returns a remover; inside a component the listener also goes with it, unless `withScope` is false. */
    on(listener: Listener, withScope = true) {
      listeners.add(listener)
      const remove = () => void listeners.delete(listener)
      if (withScope && getCurrentScope()) onScopeDispose(remove)
      return remove
    },
    off: (listener: Listener) => void listeners.delete(listener),
    start,
    stop,
    /** Signs the connection in anew, whichever tab holds it, e.g. after the session token has changed. */
    restart() {
      if (!isStarted) return start()
      if (socket) reconnect()
      else channel?.postMessage(['sign-in'])
    },
    isActive,
  }
}

let emitter: ReturnType<typeof createEmitter> | undefined
export const useEmitter = () => (emitter ??= createEmitter())
