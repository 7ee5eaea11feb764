import type { LiveEvent } from '@/shell/emitter'
import type { EntityChange } from './cloudProduct'

/** An id in a live event's payload; empty when there is none. */
export function idInPayload({ payload }: LiveEvent, field: string) {
  const id = (payload as Record<string, unknown> | null | undefined)?.[field]
  return typeof id === 'string' || typeof id === 'number' ? String(id) : ''
}

/** The live events after which a server is not what it was. */
export const serverChanges = [
  'vps.create',
  'vps.start',
  'vps.stop',
  'vps.block',
  'vps.reinstall',
  'vps.info.update',
  'vps.password.change',
  'vps.migration.complete',
  'vps.configuration.change',
  'vps.remove',
]

/** The server that an event of servers names. */
export const getVpsIdFromLiveEvent = (event: LiveEvent) =>
  idInPayload(event, 'vps_id') || idInPayload(event, 'id') || undefined

/** The `changeOf` of a kind whose events are "<topic>.created", ".updated" and ".removed". */
export function changesByEvent(topic: string, idField = 'id') {
  const changes = new Map<string, EntityChange['change']>([
    [`${topic}.created`, 'create'],
    [`${topic}.updated`, 'update'],
    [`${topic}.removed`, 'remove'],
  ])
  return (event: LiveEvent): EntityChange | undefined => {
    const [change, id] = [changes.get(event.name), idInPayload(event, idField)]
    return change && id ? { id, change } : undefined
  }
}
