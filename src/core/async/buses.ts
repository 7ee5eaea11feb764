/** How screens tell each other of changes inside the page. Nothing here leaves the tab. */
import { getCurrentScope, onScopeDispose } from 'vue'

type Changed =
  | `${'cloud.service' | 'vps' | 'k8s' | 'lb' | 'registry'}.${'create' | 'update' | 'remove'}`
  | `cloud.project.${'update' | 'remove'}`
  | `network.ip.${'add' | 'remove' | 'link' | 'unlink'}`

/** Sent once a change has been made, with the id of what has changed; for `network.ip` that is the address's server. */
export type GlobalEvent =
  | [name: Changed, payload: { id: string }]
  /** `invisible`: an administrator's screen has opened above the section's tabs, which hide. `visible`: it has closed. */
  | [name: 'domains.tabs.invisible' | 'domains.tabs.visible', payload?: undefined]

type GlobalListener = (...event: GlobalEvent) => void

const globalListeners = new Set<{ listener: GlobalListener }>()

const globalEvents = {
  /** Hears every event. A screen's listener goes with the screen; elsewhere call the returned function. */
  on(listener: GlobalListener) {
    const entry = { listener }
    globalListeners.add(entry)
    const remove = () => void globalListeners.delete(entry)
    if (getCurrentScope()) onScopeDispose(remove)
    return remove
  },
  emit(...event: GlobalEvent) {
    for (const { listener } of [...globalListeners]) listener(...event)
  },
}

export const useGlobalEvents = () => globalEvents

type Arguments = Record<string, unknown[]>
type Listener<Args extends unknown[]> = (...args: Args) => void

/** Listeners by event name. `Events` gives the arguments of each. */
export class SimpleEventEmitter<Events extends Arguments = Arguments> {
  private listeners = new Map<keyof Events, Listener<never>[]>()

  on<Name extends keyof Events>(names: Name | Name[], listener: Listener<Events[Name]>) {
    for (const name of [names].flat() as Name[]) this.listeners.set(name, [...this.of(name), listener])
    return this
  }

  /** `off` doesn't find this listener: the list holds a wrapper around it. */
  once<Name extends keyof Events>(name: Name, listener: Listener<Events[Name]>) {
    const wrapper: Listener<Events[Name]> = (...args) => {
      this.off(name, wrapper)
      listener(...args)
    }
    return this.on(name, wrapper)
  }

  /** Without `listener` all listeners of the named events go, without `names` those of every event. */
  off<Name extends keyof Events>(names?: Name | Name[], listener?: Listener<Events[Name]>) {
    if (names === undefined) this.listeners.clear()
    for (const name of [names ?? []].flat() as Name[]) {
      const own = this.of(name)
      const position = listener && own.indexOf(listener)
      const left = listener ? own.filter((_, index) => index !== position) : []
      if (left.length) this.listeners.set(name, left)
      else this.listeners.delete(name)
    }
    return this
  }

  /** Reaches those who listen now: lists are replaced, never changed, so a listener may come or go meanwhile. */
  emit<Name extends keyof Events>(name: Name, ...args: Events[Name]) {
    for (const listener of this.of(name)) listener(...(args as never))
    return this
  }

  private of(name: keyof Events) {
    return this.listeners.get(name) ?? []
  }
}

type BusEvents = {
  /** Servers have come or gone: an open terminal panel loads its content again. */
  'restart:terminal': []
  /** Opens the web terminal or brings it forward, for a server where one is named. */
  'open:terminal': [serverId?: string]
}

let eventBus: SimpleEventEmitter<BusEvents> | undefined

/** The one emitter of the panel. Screens take their listeners off when they close. */
export const useEventBus = () => (eventBus ??= new SimpleEventEmitter<BusEvents>())
