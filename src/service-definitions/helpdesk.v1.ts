/** The support desk: tickets with their posts and files, and the customer's ratings of answers. Times are UTC. */
import { confidential, defineService, del, get, post, put, type Empty, type Refusal } from './defineService'

export type TicketStatus = 'OPEN' | 'FEEDBACK'
export type ReactionType = 'LIKE' | 'DISLIKE'
export type StaffPosition =
  | 'DIRECTOR'
  | 'ADMIN'
  | 'CODER'
  | 'BOOKER'
  | 'QUALITY'
  | 'SUPPORT'
  | 'MANAGER'
  | 'TRANSLATOR'
  | 'EDUCATION'
  | 'MARKETING'
  | 'LEGAL'
  | 'COMMERCE'

export interface Attachment {
  id: number
  name: string
}
export interface Reaction {
  type: ReactionType
  /** The reasons that the customer has given. */
  chosen_category?: string[]
}
export interface Post {
  id: number
  text: string
  markdown?: boolean
  created_at?: string
  attachment?: Attachment[]
  /** One of the two: who has written it. */
  customer_info?: { name: string }
  support_info?: { name: string; position?: StaffPosition }
  reaction?: Reaction
}
export interface Ticket {
  id: number
  subject: string
  status: TicketStatus
  /** The customer has seen the latest answer. Asking for the ticket is seeing it. */
  is_read: boolean
  /** Who has the ticket: the part before the first "_" names the department. */
  queue?: string
  assignee_name?: string
  created_at: string
  /** When it came to the present department. */
  department_updated_at?: string
  /** Oldest first. */
  post?: Post[]
}

interface Letter {
  text: string
  /** Of each file "<hash>/<name>", as the storage has named it. */
  attachment_path: string[]
}
interface NewTicket extends Letter {
  subject: string
  question_info?: { tech?: { option?: 'OTHER' | 'SITE_NOT_WORKING' } }
}

export type CreateError =
  | 'INTERNAL_ERROR'
  | 'EMPTY_TEXT'
  | 'EMPTY_SUBJECT'
  | 'LONG_TEXT'
  | 'TOO_MANY_CREATIONS'
  | 'EMPTY_QUESTION_INFO'
export type CreatePostError = 'INTERNAL_ERROR' | 'EMPTY_TEXT' | 'TICKET_NOT_FOUND' | 'LONG_TEXT'
type MissingTicket = Refusal<'INTERNAL_ERROR' | 'TICKET_NOT_FOUND'>
type SetReactionError =
  | 'INTERNAL_ERROR'
  | 'POST_NOT_FOUND'
  | 'CATEGORY_NOT_FOUND'
  | 'TYPE_NOT_FOUND'
  | 'INVALID_CATEGORIES'

export class TicketServiceHttpClient extends defineService('zorun.helpdesk.v1.ticket.TicketServiceHttpClient', {
  create: post<NewTicket, { ticket?: Ticket; error?: Refusal<CreateError> }>('/v1/helpdesk/ticket'),
  getUnread: get<Empty, { ticket?: Ticket[] }>('/v1/helpdesk/ticket/unread', confidential),
  get: get<{ id: number }, { ticket?: Ticket; error?: MissingTicket }>('/v1/helpdesk/ticket/{id}', confidential),
  remove: del<{ id: number }, { success?: unknown; error?: MissingTicket }>('/v1/helpdesk/ticket/{id}'),
  createPost: post<Letter & { ticket_id: number }, { post?: Post; error?: Refusal<CreatePostError> }>(
    '/v1/helpdesk/ticket/{ticket_id}/post',
  ),
  getList: get<Empty, { ticket?: Ticket[] }>('/v1/helpdesk/ticket', confidential),
  removeAttachment: del<
    { attachment_id: number; ticket_id: number },
    { success?: unknown; error?: Refusal<'INTERNAL_ERROR' | 'ATTACHMENT_NOT_FOUND'> }
  >('/v1/helpdesk/ticket/{ticket_id}/attachment/{attachment_id}'),
}) {}

export class ReactionServiceHttpClient extends defineService('zorun.helpdesk.v1.reaction.ReactionServiceHttpClient', {
  set: put<
    { post_id: number; type: ReactionType; chosen_category: string[] },
    { reaction?: Reaction; error?: Refusal<SetReactionError> }
  >('/v1/helpdesk/post/{post_id}/reaction'),
  unset: del<{ post_id: number }, { success?: unknown; error?: Refusal<'INTERNAL_ERROR' | 'POST_NOT_FOUND'> }>(
    '/v1/helpdesk/post/{post_id}/reaction',
  ),
}) {}
