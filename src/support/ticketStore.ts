import { createServiceClient } from '@/core/transport/clients'
import { createNamedError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { latest } from '@/core/async/latest'
import { noCacheOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import { singleFlight } from '@/core/async/singleFlight'
import {
  ReactionServiceHttpClient,
  TicketServiceHttpClient,
  type CreateError,
  type CreatePostError,
  type Reaction,
  type ReactionType,
} from '@/service-definitions/helpdesk.v1'
import { defineTopicStore } from '@/session/topicStore'
import { onTicketEvent } from './ticketEvents'
import { normalizePost, normalizeTicket, type Post, type Ticket } from './ticketRecords'

interface Letter {
  text: string
  /** "<hash>/<name>" of each uploaded file. */
  attachments: string[]
}

/** What the other codes say is of no use to the customer. */
const refusals = (): Partial<Record<CreateError | CreatePostError, string>> => ({
  EMPTY_TEXT: t('Не заполнен текст'),
  EMPTY_SUBJECT: t('Не заполнена тема'),
  LONG_TEXT: t('Слишком длинный текст'),
  TOO_MANY_CREATIONS: t('С момента создания предыдущего обращения прошло мало времени. Попробуйте позже'),
  TICKET_NOT_FOUND: t('Тикет не найден'),
})
const refused = (code?: CreateError | CreatePostError) => createNamedError({ code, message: code && refusals()[code] })

/** The customer's tickets and the one that is open: navigation, list and conversation all read them here. */
export const useTicketStore = defineTopicStore('ticket', (topic) => {
  const tickets = createServiceClient(TicketServiceHttpClient)
  const reactions = createServiceClient(ReactionServiceHttpClient)

  const ticketList = topic.state<Ticket[]>(() => [])
  const isListLoaded = topic.state(() => false)
  const ticket = topic.state<Ticket | null>(() => null)

  /** Another account, another number. */
  let visit = 0
  topic.onReset(() => void visit++)

  /** Counts what has happened to the tickets: an answer from before would take it off the screen again. */
  let changes = 0
  const read = <Reply>(what: string, ask: () => Promise<Reply>) =>
    singleFlight(`ticket:${what}:${visit}`, async () => {
      for (;;) {
        const known = changes
        const reply = await ask()
        if (known === changes) return reply
      }
    })

  const readList = topic.loader(
    () => read('loadTicketList', () => tickets.getList({}, noCacheOptions())),
    (reply) => {
      ticketList.value = (reply.ticket ?? []).map(normalizeTicket).map(withSeen)
      isListLoaded.value = true
    },
  )
  /** The list may have been asked for just before the open ticket was read. */
  const withSeen = (entry: Ticket): Ticket => {
    const open = ticket.value
    return open?.is_read && open.id === entry.id && open.timestamp === entry.timestamp
      ? { ...entry, is_read: true }
      : entry
  }

  let isListWanted = false
  topic.onReset(() => (isListWanted = false))
  function loadTicketList() {
    isListWanted = true
    return readList()
  }

  // Navigation counts the unread answers on every page, so the list follows the support desk on every page.
  const refreshList = () => isListWanted && loadTicketList().catch(GlobalErrorHandler.ignoreUnlessThrowable)
  onTicketEvent(() => {
    changes++
    void refreshList()
  })
  window.addEventListener('online', refreshList)

  const openings = latest()
  topic.onReset(openings.drop)

  /** Several may run at once; only the one that was asked for last becomes the open ticket. */
  async function loadTicket(id: number) {
    const isNewest = openings.begin()
    const reply = await read(`loadTicket:${id}`, () => tickets.get({ id }, noCacheOptions()))
    if (!reply.ticket) return undefined
    const loaded = normalizeTicket(reply.ticket)
    if (isNewest()) {
      ticket.value = loaded
      replaceInList(loaded)
    }
    return loaded
  }

  function replaceInList(next: Ticket) {
    ticketList.value = ticketList.value.map((known) => (known.id === next.id ? next : known))
  }

  /** Writes a confirmed change where that ticket is shown, whichever is open by now. */
  function change(isMeant: (known: Ticket) => boolean, posts: (known: Post[]) => Post[]) {
    changes++
    const isOpen = ticket.value !== null && isMeant(ticket.value)
    const known = isOpen ? ticket.value : ticketList.value.find(isMeant)
    if (!known) return
    const post = posts(known.post)
    const next = { ...known, post, timestamp: post.at(-1)?.timestamp ?? 0 }
    if (isOpen) ticket.value = next
    replaceInList(next)
  }
  const changePost = (postId: number, difference: (post: Post) => Partial<Post>) =>
    change(
      ({ post }) => post.some(({ id }) => id === postId),
      (posts) => posts.map((post) => (post.id === postId ? { ...post, ...difference(post) } : post)),
    )

  async function createTicket({ subject, text, attachments }: Letter & { subject: string }) {
    const own = visit
    const reply = await tickets.create({ subject, text, attachment_path: attachments }, noInvalidateOptions())
    if (!reply.ticket) throw refused(reply.error?.code)
    const created = normalizeTicket(reply.ticket)
    changes++
    if (own === visit) ticketList.value = [...ticketList.value.filter(({ id }) => id !== created.id), created]
    return created
  }

  /** The entry stays until `removeTicketFromList`: its dialog closes first. */
  async function removeTicket(id: number) {
    const { success, error } = await tickets.remove({ id }, noInvalidateOptions())
    if (!success && error?.code !== 'TICKET_NOT_FOUND') throw createNamedError({ code: error?.code })
    changes++
  }
  function removeTicketFromList(id: number) {
    ticketList.value = ticketList.value.filter((known) => known.id !== id)
  }

  async function createPost(ticketId: number, { text, attachments }: Letter) {
    const message = { ticket_id: ticketId, text, attachment_path: attachments }
    const reply = await tickets.createPost(message, noInvalidateOptions())
    if (!reply.post) throw refused(reply.error?.code)
    const created = normalizePost(reply.post)
    change(
      ({ id }) => id === ticketId,
      // A reload in between may have brought it already.
      (posts) => [...posts.filter(({ id }) => id !== created.id), created],
    )
    return created
  }

  async function removeAttachment(attachmentId: number, postId: number, ticketId: number) {
    const message = { attachment_id: attachmentId, ticket_id: ticketId }
    const { success } = await tickets.removeAttachment(message, noInvalidateOptions())
    if (success)
      changePost(postId, ({ attachment }) => ({ attachment: attachment.filter(({ id }) => id !== attachmentId) }))
  }

  /** Both say whether the rating has changed. */
  async function setPostReaction(postId: number, { type, categories }: { type: ReactionType; categories: string[] }) {
    const message = { post_id: postId, type, chosen_category: categories }
    const { reaction } = await reactions.set(message, noInvalidateOptions())
    return rated(postId, Boolean(reaction), reaction)
  }
  async function unsetPostReaction(postId: number) {
    const { success } = await reactions.unset({ post_id: postId }, noInvalidateOptions())
    return rated(postId, Boolean(success), undefined)
  }
  function rated(postId: number, isConfirmed: boolean, reaction: Reaction | undefined) {
    if (isConfirmed) changePost(postId, () => ({ reaction }))
    return isConfirmed
  }

  return {
    ticketList,
    isListLoaded,
    ticket,
    loadTicketList,
    ensureTicketList: async () => void (isListLoaded.value || (await loadTicketList())),
    loadTicket,
    createTicket,
    removeTicket,
    removeTicketFromList,
    createPost,
    removeAttachment,
    setPostReaction,
    unsetPostReaction,
  }
})
