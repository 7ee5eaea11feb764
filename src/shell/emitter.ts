import type { Socket } from 'socket.io-client'
import { getCurrentScope, onScopeDispose } from 'vue'
import { deleteCookie, readAllCookies, writeCookie } from '@/core/cookies'
import { generateUuid } from '@/core/uuid'
import { useAuthStore } from '@/session/auth'
import { originOf, settings } from '@/settings'

/** Something has happened to the customer's services: `vps.start`, `helpdesk.reply` … */
export interface LiveEvent {
  name: string
  payload: unknown
}
type Listener = (event: LiveEvent) => void
type TabMessage = ['set-master-tab'] | ['unset-master-tab'] | ['sync-event', LiveEvent]

const masterCookie = 'emitter_master_tab_uid'
const activeCookie = 'emitter_active'

const master = () => readAllCookies().get(masterCookie)

/**
 * Live events by one connection a browser. The tab that became visible last is the master: it holds the socket and hands
 * every event on to the others.
 */
function createEmitter() {
  const tabId = generateUuid()
  const channel = new BroadcastChannel('app:emitter')
  const listeners = new Set<Listener>()
  let socket: Socket | undefined
  /** Ends what `start` has begun; absent while stopped. */
  let started: AbortController | undefined

  const isMaster = () => master() === tabId
  const post = (message: TabMessage) => channel.postMessage(message)

  function deliver(event: LiveEvent) {
    for (const listener of listeners) {
      try {
        listener(event)
      } catch (error) {
        reportError(error) // the other listeners and tabs get the event all the same
      }
    }
  }

  async function connect() {
    if (settings.emitterOrigin === 'off') return
    const { io } = await import('socket.io-client')
    if (socket || !started || !isMaster()) return
    const origin = originOf(settings.emitterOrigin)
    socket = io(origin, { transports: ['websocket'], autoConnect: false, forceNew: true })
    const own = socket
    own.on('zorun_event', ({ name, payload }: LiveEvent, acknowledge?: () => void) => {
      deliver({ name, payload })
      acknowledge?.()
      post(['sync-event', { name, payload }])
    })
    own.on('connect', async () => {
      void writeCookie(activeCookie, '1')
      own.emit('login', { token: await useAuthStore().getToken() })
    })
    own.on('disconnect', () => writeCookie(activeCookie, '0'))
    own.on('connect_error', (error) => {
      void writeCookie(activeCookie, '0')
      console.error(`Error ${origin}`, error)
    })
    own.connect()
  }

  function disconnect() {
    if (!socket) return
    socket.off()
    socket.close()
    socket = undefined
    // A tab that has taken over answers for the mark itself.
    if (isMaster() || !master()) void writeCookie(activeCookie, '0')
  }

  /** One tab at a time looks at the cookie and writes it, or several would take the same vacancy. */
  async function become(only?: 'if vacant') {
    const claim = () => {
      if (!started || (only && master())) return
      void writeCookie(masterCookie, tabId)
      post(['set-master-tab'])
      void connect()
    }
    await (navigator.locks ? navigator.locks.request('app:emitter', claim) : claim())
  }

  function leave() {
    if (!isMaster()) return
    void deleteCookie(masterCookie) // written at once: a closing tab has no time to wait
    disconnect()
    post(['unset-master-tab'])
  }

  function start(claim = document.visibilityState === 'visible') {
    if (started) return
    started = new AbortController()
    const { signal } = started
    channel.addEventListener(
      'message',
      ({ data: [kind, event] }: MessageEvent<TabMessage>) => {
        if (kind === 'sync-event') deliver(event!)
        else if (kind === 'unset-master-tab') void become('if vacant')
        else if (!isMaster()) disconnect()
      },
      { signal },
    )
    const claimWhenVisible = () => document.visibilityState === 'visible' && !isMaster() && void become()
    document.addEventListener('visibilitychange', claimWhenVisible, { signal })
    // A page that comes back from the browser's history has given its place away when it was left.
    window.addEventListener('pageshow', claimWhenVisible, { signal })
    window.addEventListener('pagehide', leave, { signal })
    if (claim) void become()
  }

  function stop() {
    started?.abort()
    started = undefined
    disconnect()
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
    start: () => start(),
    stop,
    /** Signs the connection in anew, e.g. after the session token has changed. */
    restart() {
      const held = isMaster()
      stop()
      start(held || document.visibilityState === 'visible')
    },
    /** Whether some tab of this browser is connected. */
    isActive: () => readAllCookies().get(activeCookie) === '1',
  }
}

let emitter: ReturnType<typeof createEmitter> | undefined
export const useEmitter = () => (emitter ??= createEmitter())
