import { toShownName } from '@/core/text/domainNames'
import type { Attachment, Post as ReceivedPost, Ticket as ReceivedTicket } from '@/service-definitions/helpdesk.v1'
import { readLine } from '@/uikit/fields/typed'

export interface Post extends ReceivedPost {
  attachment: Attachment[]
  /** When it was written, in seconds. */
  timestamp: number
}
export interface Ticket extends ReceivedTicket {
  post: Post[]
  /** That of the last post. */
  timestamp: number
}

/** A time of the support desk: UTC, whether it says so or not. */
export const utcDate = (text: string) =>
  new Date(/Z$|[+-]\d\d:?\d\d$/i.test(text) ? text : `${text.replace(' ', 'T')}Z`)

const named = <Info extends { name?: string | null }>(info?: Info) => info && { ...info, name: info.name ?? '' }

/** A reply may leave out an empty text: that of an answer which is a file alone, or a name. */
export const normalizePost = (post: ReceivedPost): Post => ({
  ...post,
  customer_info: named(post.customer_info),
  support_info: named(post.support_info),
  text: post.text ?? '',
  attachment: post.attachment ?? [],
  timestamp: post.created_at ? utcDate(post.created_at).getTime() / 1000 : 0,
})

export function normalizeTicket(ticket: ReceivedTicket): Ticket {
  const post = (ticket.post ?? []).map(normalizePost)
  const { subject, queue, assignee_name } = ticket
  return {
    ...ticket,
    subject: subject ?? '',
    queue: queue ?? '',
    assignee_name: assignee_name ?? '',
    post,
    timestamp: post.at(-1)?.timestamp ?? 0,
  }
}

/** Queues of the department that moves sites here from other companies. */
export enum TicketTransferQueue {
  AutoTransfer = 'support_auto-transfer',
  ManualTransferL2 = 'support_transfer_l2',
  ManualTransferL3 = 'support_transfer_l3',
}

const encodedName = /(?:xn--[\da-z_-]+\.)+(?:xn--)?[\da-z]+/gi
/** The subject with domain names as people write them. */
export const readableSubject = ({ subject }: Pick<Ticket, 'subject'>) => subject.replace(encodedName, toShownName)

const isSameText = (one: string, other: string) => readLine(one) === readLine(other)
/** The customer's posts of this text. */
export const findSamePosts = (posts: Post[], { text }: { text: string }) =>
  posts.filter((post) => !post.support_info && isSameText(post.text, text))
/** The tickets with such a letter. */
export const findSameTickets = (tickets: Ticket[], letter: { subject: string; text: string }) =>
  tickets.filter(({ subject, post }) => isSameText(subject, letter.subject) && findSamePosts(post, letter).length > 0)
