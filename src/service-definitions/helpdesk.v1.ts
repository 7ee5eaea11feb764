import { defineService, get, type Empty } from './defineService'

export interface TicketPost {
  id: number
  text?: string
  created_at?: string
}
export interface Ticket {
  id: number
  subject?: string
  is_read?: boolean
  /** Oldest first. */
  post?: TicketPost[]
}

export class TicketServiceHttpClient extends defineService('zorun.helpdesk.v1.ticket.TicketServiceHttpClient', {
  getList: get<Empty, { ticket?: Ticket[] }>('/v1/helpdesk/ticket'),
}) {}
