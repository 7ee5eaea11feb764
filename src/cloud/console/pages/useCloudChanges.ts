import { onScopeDispose } from 'vue'
import { useGlobalEvents } from '@/core/async/buses'
import type { Resource } from '@/core/changes/resource'
import { missedEvents, useEmitter, type LiveEvent } from '@/shell/emitter'
import type { EntityKind } from '../products/cloudProduct'
import { idInPayload } from '../products/liveEvents'

/** How the changes of a product's records become known. */
export interface CloudEvents {
  busTopic?: EntityKind['busTopic'] | 'cloud.project' | 'network.ip'
  /** What the names of its live events begin with. */
  livePrefix: string | string[]
  /** The record that a live event names; by default the payload's `id`. */
  idOf?: (event: LiveEvent) => string | undefined
}

interface CloudChange {
  /** Absent where the event names no record: it may concern any. */
  id?: string
  /** This tab has made it. */
  isOwn?: boolean
  isRemoved?: boolean
}

export const cloudServiceEvents: CloudEvents = {
  busTopic: 'cloud.service',
  livePrefix: ['cloud.service.', 'cloud.mysql.software.', 'cloud.postgresql.software.'], // a database's web tool
  idOf: (event) => idInPayload(event, 'service_id'),
}

/** The live events that end a record. The end of a part, such as a snapshot's, names the whole too. */
const removals = [
  'vps.remove',
  'cloud.service.removed',
  'cloud.lb.balancer.removed',
  'cloud.registry.registry.removed',
  'cloud.project.remove',
]

/** Hears the bus and the live events for as long as the screen is there. */
export function useCloudChanges(events: CloudEvents, listener: (change: CloudChange) => void) {
  const { busTopic, livePrefix, idOf = (event) => idInPayload(event, 'id') } = events
  useGlobalEvents().on((...[name, payload]) => {
    if (busTopic && name.startsWith(`${busTopic}.`))
      listener({ id: payload?.id || undefined, isOwn: true, isRemoved: name.endsWith('.remove') })
  })
  useEmitter().on((event) => {
    if (event.name === missedEvents) listener({})
    else if ([livePrefix].flat().some((prefix) => event.name.startsWith(prefix)))
      listener({ id: idOf(event) || undefined, isRemoved: removals.includes(event.name) })
  })
}

/** A change and its live events arrive within this time. */
const pause = 200

/** Calls that come together make one reload, and so do all that come while it runs. */
export function useCoalescedReload(reload: () => Promise<unknown>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isWanted = false
  let isGone = false

  async function run() {
    isWanted = false
    try {
      await reload()
    } finally {
      timer = isWanted ? setTimeout(run, pause) : undefined
    }
  }

  onScopeDispose(() => {
    clearTimeout(timer)
    isWanted = false
    isGone = true
  })
  return () => {
    if (isGone) return
    isWanted = true
    timer ??= setTimeout(run, pause)
  }
}

/** Lets a running load end first: a stream of events must not keep every answer from arriving. */
export async function refreshAfterLoad<Data, Key>(resource: Resource<Data, Key>, onFailure?: (error: unknown) => void) {
  if (resource.isFetching) await resource.load(resource.key as Key).catch(() => {}) // who began it hears of its failure
  await (onFailure && resource.isLoaded ? resource.load(resource.key as Key).catch(onFailure) : resource.refresh())
}
