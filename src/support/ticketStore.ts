import { computed, watch } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { createServiceClient } from '@/core/transport/clients'
import { accept, ifRefused, isRefusal, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  ReactionServiceHttpClient,
  TicketServiceHttpClient,
  type CreateError,
  type CreatePostError,
  type ReactionType,
} from '@/service-definitions/helpdesk.v1'
import { defineTopicStore } from '@/session/topicStore'
import { onTicketEvent } from './ticketEvents'
import { findSamePosts, findSameTickets, normalizePost, normalizeTicket, type Post, type Ticket } from './ticketRecords'

interface Letter {
  text: string
  /** "<hash>/<name>" of each uploaded file. */
  attachments: string[]
}

interface FirstLetter extends Letter {
  subject: string
}

/** What the other codes say is of no use to the customer. */
const refusals = (): RefusalTable<CreateError | CreatePostError> => ({
  EMPTY_TEXT: t('Не заполнен текст'),
  EMPTY_SUBJECT: t('Не заполнена тема'),
  LONG_TEXT: t('Слишком длинный текст'),
  TOO_MANY_CREATIONS: t('С момента создания предыдущего обращения прошло мало времени. Попробуйте позже'),
  TICKET_NOT_FOUND: t('Тикет не найден'),
})

function withPosts(ticket: Ticket, post: Post[]): Ticket {
  return { ...ticket, post, timestamp: post.at(-1)?.timestamp ?? 0 }
}
function withChangedPost(ticket: Ticket, postId: number, difference: (post: Post) => Partial<Post>) {
  if (!ticket.post.some(({ id }) => id === postId)) return ticket
  const posts = ticket.post.map((post) => (post.id === postId ? { ...post, ...difference(post) } : post))
  return withPosts(ticket, posts)
}

/** The customer's tickets and the one that is open: navigation, list and conversation all read them here. */
export const useTicketStore = defineTopicStore('ticket', (topic) => {
  const tickets = createServiceClient(TicketServiceHttpClient)
  const reactions = createServiceClient(ReactionServiceHttpClient)

  const list = topic.resource({
    empty: (): Ticket[] => [],
    read: async (options) => ((await tickets.getList({}, options)).ticket ?? []).map(normalizeTicket),
  })
  /** To ask for a ticket is to have read it, so only its page loads it anew. Null when there is no such ticket. */
  const openTicket = topic.resource({
    empty: (): Ticket | null => null,
    async read(options, id: number) {
      const { ticket } = await tickets.get({ id }, options)
      return ticket ? normalizeTicket(ticket) : null
    },
  })
  watch(
    () => openTicket.data,
    (open) => open && list.update((all) => all.map((known) => (known.id === open.id ? open : known))),
    { flush: 'sync' },
  )

  // Navigation counts the unread answers on every page, so the list follows the support desk on every page.
  onTicketEvent(list.refresh)
  window.addEventListener('online', list.refresh)

  /** Shows a confirmed change wherever its ticket stands. `show` sees every ticket and leaves the others as they are. */
  const changeTicket = <Reply>(send: () => Promise<Reply>, show: (ticket: Ticket, reply: Reply) => Ticket) =>
    list.change(
      async () => {
        const reply = await send()
        openTicket.update((open) => open && show(open, reply))
        return reply
      },
      { show: (all, reply) => all.map((known) => show(known, reply)) },
    )

  const sendTicket = createOnce({
    order: () => 'letter new', // by the place of its form, as `letterStore` forgets it
    async create({ subject, text, attachments }: FirstLetter) {
      const message = { subject, text, attachment_path: attachments }
      return normalizeTicket(await accept(tickets.create(message, noInvalidateOptions()), 'ticket', refusals()))
    },
    find: async (letter) => findSameTickets(await list.readNewest(), letter),
    known: () => (list.isLoaded ? list.data : undefined),
  })
  const createTicket = (letter: FirstLetter) =>
    list.change(() => sendTicket(letter), {
      show: (all, created) => [...all.filter(({ id }) => id !== created.id), created],
    })

  const removeTicket = (id: number) =>
    list.change(
      () => accept(tickets.remove({ id }, noInvalidateOptions()), 'success').catch(ifRefused('TICKET_NOT_FOUND')),
      { show: (all) => all.filter((known) => known.id !== id) },
    )

  const sendPost = createOnce({
    order: ({ ticketId }) => `letter ticket ${ticketId}`,
    async create({ ticketId, text, attachments }: Letter & { ticketId: number }) {
      const message = { ticket_id: ticketId, text, attachment_path: attachments }
      return normalizePost(await accept(tickets.createPost(message, noInvalidateOptions()), 'post', refusals()))
    },
    find: async ({ ticketId, ...letter }) => findSamePosts((await openTicket.readNewest(ticketId))?.post ?? [], letter),
    known: ({ ticketId }) => (openTicket.key === ticketId ? openTicket.data?.post : undefined),
  })
  const createPost = (ticketId: number, letter: Letter) =>
    changeTicket(
      () => sendPost({ ticketId, ...letter }),
      (ticket, created) =>
        ticket.id === ticketId
          ? withPosts(ticket, [...ticket.post.filter(({ id }) => id !== created.id), created])
          : ticket,
    ).catch((error: unknown) => {
      // It may have arrived all the same, and should not be sent twice.
      if (!isRefusal(error) && openTicket.key === ticketId) void openTicket.refresh()
      throw error
    })

  /** A refusal says nothing: the file stays where it is. */
  const removeAttachment = (attachmentId: number, postId: number, ticketId: number) =>
    changeTicket(
      () => tickets.removeAttachment({ attachment_id: attachmentId, ticket_id: ticketId }, noInvalidateOptions()),
      (ticket, { success, error }) =>
        success || error?.code === 'ATTACHMENT_NOT_FOUND'
          ? withChangedPost(ticket, postId, ({ attachment }) => ({
              attachment: attachment.filter(({ id }) => id !== attachmentId),
            }))
          : ticket,
    )

  const setPostReaction = (postId: number, { type, categories }: { type: ReactionType; categories: string[] }) =>
    changeTicket(
      () =>
        accept(
          reactions.set({ post_id: postId, type, chosen_category: categories }, noInvalidateOptions()),
          'reaction',
        ),
      (ticket, reaction) => withChangedPost(ticket, postId, () => ({ reaction })),
    )

  const unsetPostReaction = (postId: number) =>
    changeTicket(
      () => accept(reactions.unset({ post_id: postId }, noInvalidateOptions()), 'success'),
      (ticket) => withChangedPost(ticket, postId, () => ({ reaction: undefined })),
    )

  return {
    list,
    openTicket,
    ticketList: computed(() => list.data),
    ticket: computed(() => openTicket.data),
    loadTicketList: () => list.load(),
    ensureTicketList: () => list.ensure(),
    loadTicket: openTicket.load,
    createTicket,
    removeTicket,
    createPost,
    removeAttachment,
    setPostReaction,
    unsetPostReaction,
  }
})
