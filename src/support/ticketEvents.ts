import { missedEvents, useEmitter } from '@/shell/emitter'

const names = new Set([
  missedEvents,
  'create.ticket',
  'ticket.assign',
  'ticket.move',
  'ticket.change.status',
  'helpdesk.reply',
])

/** Live events of the support desk. `ticketId` is absent when an event does not say which ticket it is about. */
export const onTicketEvent = (listener: (ticketId: string | undefined) => void) =>
  useEmitter().on(({ name, payload }) => {
    const id = (payload as { ticket_id?: string | number } | undefined)?.ticket_id
    if (names.has(name)) listener(id === undefined ? undefined : String(id))
  })
