/*
 * Plays the support desk: customers open tickets, add posts with attachments and react to answers,
 * all kept in the desk of their world. Each new ticket or post starts a job that later writes a
 * reply into the same ticket object and sends a live event, so the answer arrives without another
 * request. Faults are returned as error objects, and only the download of an attachment ends in a
 * 404.
 */
import {
  ReactionServiceHttpClient,
  TicketServiceHttpClient,
  type Post,
  type ReactionType,
} from '@/service-definitions/helpdesk.v1'
import { implement, implementPath } from '../server/implement'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { anna, keepFile, supportDesk, uploads, utcTime, type KeptTicket } from '../account/tickets'
import { nextId, type World } from '../server/world'

const longestText = 30_000
/** So many tickets a minute are a customer's, more are a script's. */
const ticketsPerMinute = 5
const answerDelay = 10_000

/**
 * The categories allowed for each type of reaction. The keys also serve `set` as the list of known
 * types.
 */
const reasons: Record<ReactionType, string[]> = {
  LIKE: ['quick_answer', 'professional_help', 'task_solved', 'detailed_answer', 'educational_answer', 'nice_talking'],
  DISLIKE: ['long_answer', 'incomplete_answer', 'task_not_solved', 'unpleasant_talking', 'wrong_answer'],
}

/**
 * An id that is not a number becomes NaN, which equals nothing, so the ticket counts as not found.
 */
const ticketOf = (world: World, id: unknown) => supportDesk(world).tickets.find((ticket) => ticket.id === Number(id))
/**
 * Searches the posts of all tickets, because a reaction names its post but not the ticket.
 */
const postOf = (world: World, id: unknown) =>
  supportDesk(world)
    .tickets.flatMap(({ post }) => post)
    .find((post) => post.id === Number(id))

const notFound = { error: { code: 'TICKET_NOT_FOUND' } } as const

function customerPost(world: World, text: string, paths: string[] = []): Post {
  const attachment = paths.flatMap((path) => {
    // The first segment of the path is the key of the upload: `ab12/photo.png` looks up `ab12`. An
    // unknown upload is left out and the post is still made.
    const file = uploads.get(path.split('/')[0]!)
    return file ? [keepFile(supportDesk(world), file)] : []
  })
  return { id: nextId(), text, created_at: utcTime(), customer_info: { name: world.login }, attachment }
}

/** Somebody of the support reads it and writes back. */
function answerSoon(world: World, ticket: KeptTicket) {
  startJob(world, answerDelay, () => {
    // Reads the last post when the job runs, not when it was started. Only the first line is
    // quoted, cut to 200 characters, so the Markdown quote stays a single line.
    const [question] = ticket.post.at(-1)!.text.split('\n')
    ticket.post.push({
      id: nextId(),
      text: `Спасибо, получили!\n\n> ${question!.slice(0, 200)}\n\nПроверяем и напишем **в этом же тикете**.`,
      markdown: true,
      created_at: utcTime(),
      support_info: anna,
    })
    // Makes the ticket turn up in `getUnread` until the customer opens it with `get`.
    ticket.is_read = false
    sendEvent(world, 'helpdesk.reply', { ticket_id: String(ticket.id) })
  })
}

export default [
  ...implement(TicketServiceHttpClient, {
    getList: (_, world) => ({ ticket: supportDesk(world).tickets }),
    getUnread: (_, world) => ({ ticket: supportDesk(world).tickets.filter(({ is_read }) => !is_read) }),
    get({ id }, world) {
      const ticket = ticketOf(world, id)
      if (!ticket) return notFound
      ticket.is_read = true
      return { ticket }
    },
    create({ subject, text, attachment_path }, world) {
      const { tickets } = supportDesk(world)
      if (!subject?.trim()) return { error: { code: 'EMPTY_SUBJECT' } }
      if (!text?.trim()) return { error: { code: 'EMPTY_TEXT' } }
      if (text.length > longestText) return { error: { code: 'LONG_TEXT' } }
      // The times are compared as they come from `utcTime`, so its format has to sort in the order
      // of time.
      const aMinuteAgo = utcTime(60_000)
      // Five tickets within the last minute are allowed; the sixth is refused.
      if (tickets.filter(({ created_at }) => created_at > aMinuteAgo).length >= ticketsPerMinute)
        return { error: { code: 'TOO_MANY_CREATIONS' } }
      const ticket: KeptTicket = {
        id: nextId(),
        subject,
        status: 'OPEN',
        is_read: true,
        queue: 'support',
        assignee_name: '',
        created_at: utcTime(),
        post: [customerPost(world, text, attachment_path)],
      }
      tickets.push(ticket)
      sendEvent(world, 'create.ticket', { ticket_id: String(ticket.id) })
      answerSoon(world, ticket)
      return { ticket }
    },
    remove({ id }, world) {
      const desk = supportDesk(world)
      if (!ticketOf(world, id)) return notFound
      // Assigns a new array, so the list must be read from the desk again after a removal.
      desk.tickets = desk.tickets.filter((ticket) => ticket.id !== Number(id))
      return { success: {} }
    },
    createPost({ ticket_id, text, attachment_path }, world) {
      const ticket = ticketOf(world, ticket_id)
      if (!ticket) return notFound
      if (!text?.trim()) return { error: { code: 'EMPTY_TEXT' } }
      if (text.length > longestText) return { error: { code: 'LONG_TEXT' } }
      const post = customerPost(world, text, attachment_path)
      ticket.post.push(post)
      // Whatever the status was, a new post from the customer opens the ticket again.
      ticket.status = 'OPEN'
      answerSoon(world, ticket)
      return { post }
    },
    removeAttachment({ ticket_id, attachment_id }, world) {
      // Only the customer's own posts are searched. An unknown ticket gives an empty list and so
      // ends in the same error as an unknown attachment or one from the support.
      const own = ticketOf(world, ticket_id)?.post.filter(({ customer_info }) => customer_info) ?? []
      const post = own.find(({ attachment }) => attachment?.some(({ id }) => id === Number(attachment_id)))
      if (!post) return { error: { code: 'ATTACHMENT_NOT_FOUND' } }
      post.attachment = post.attachment!.filter(({ id }) => id !== Number(attachment_id))
      // The post's list and the desk's files both know the attachment; without this step its
      // download would still work.
      supportDesk(world).files.delete(Number(attachment_id))
      return { success: {} }
    },
  }),

  ...implement(ReactionServiceHttpClient, {
    set({ post_id, type, chosen_category }, world) {
      const post = postOf(world, post_id)
      if (!post?.support_info) return { error: { code: 'POST_NOT_FOUND' } }
      // Has to come before the check of the categories, which looks them up by type.
      if (!(type in reasons)) return { error: { code: 'TYPE_NOT_FOUND' } }
      // An empty list of categories passes: a reaction needs no reason.
      if (!chosen_category.every((reason) => reasons[type].includes(reason)))
        return { error: { code: 'INVALID_CATEGORIES' } }
      post.reaction = { type, chosen_category }
      return { reaction: post.reaction }
    },
    unset({ post_id }, world) {
      const post = postOf(world, post_id)
      if (!post) return { error: { code: 'POST_NOT_FOUND' } }
      // Also succeeds when the post has no reaction, so the call can be repeated.
      delete post.reaction
      return { success: {} }
    },
  }),

  // What customers have uploaded is never shown as a page of the panel's own address.
  ...implementPath('GET', '/support-download/{id}', ({ id }, world, call) => {
    const file = supportDesk(world).files.get(Number(id))
    if (!file) return call.fail(404)
    call.setHeader('content-type', file.type)
    // The name is percent-encoded as UTF-8 because a header cannot carry Cyrillic letters as they
    // are.
    call.setHeader('content-disposition', `attachment; filename*=UTF-8''${encodeURIComponent(file.name)}`)
    return file.content
  }),
]
