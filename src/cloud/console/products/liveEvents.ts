import type { LiveEvent } from '@/shell/emitter'

/** An id in a live event's payload; empty when there is none. */
export function idInPayload({ payload }: LiveEvent, field: string) {
  const id = (payload as Record<string, unknown> | null | undefined)?.[field]
  return typeof id === 'string' || typeof id === 'number' ? String(id) : ''
}

/** The server that an event of servers names. */
export const getVpsIdFromLiveEvent = (event: LiveEvent) =>
  idInPayload(event, 'vps_id') || idInPayload(event, 'id') || undefined
