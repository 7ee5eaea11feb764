import { expect, test } from 'vitest'
import { isAbortError } from '@/core/errors/errors'
import { useAuthStore } from '@/session/auth'
import { fakeBackend } from '@/session/fakeBackend'
import { useTicketStore } from './ticketStore'

const post = (id: number) => ({ id, text: `№ ${id}`, created_at: `2026-03-10T09:00:0${id}` })
const ticket = (id: number, ...posts: number[]) => ({ id, subject: '', status: 'OPEN', post: posts.map(post) })

/** An answer that arrives when the test says so. */
function held(answer: unknown) {
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  return { answer: () => arrived.then(() => answer), arrive }
}

test('a reload that began before a reply leaves it on the screen', async () => {
  const path = '/v1/helpdesk/ticket/7'
  const backend = await fakeBackend({
    [path]: { ticket: ticket(7, 1) },
    [`${path}/post`]: { post: post(2) },
    '/v1/helpdesk/ticket': { ticket: [ticket(5, 1), ticket(7, 1)] },
  })
  const store = useTicketStore()
  await Promise.all([store.loadTicket(7), store.loadTicketList()])

  const old = held({ ticket: ticket(7, 1) })
  backend.answers[path] = old.answer
  const reload = store.loadTicket(7)
  await expect.poll(() => backend.count(path)).toBe(2)
  backend.answers[path] = { ticket: ticket(7, 1, 2) }
  await store.createPost(7, { text: '№ 2', attachments: [] })
  old.arrive()
  await reload
  expect(backend.count(path)).toBe(3)
  expect(store.ticket?.post.map(({ id }) => id)).toEqual([1, 2])
  expect(store.ticketList.map(({ timestamp }) => timestamp % 60)).toEqual([1, 2])
})

test('a reply joins its own ticket, whichever is open by now; what one account wrote never shows in the next', async () => {
  const sent = held({ post: post(2) })
  const created = held({ ticket: ticket(8, 3) })
  const backend = await fakeBackend({
    '/v1/helpdesk/ticket/5': { ticket: ticket(5, 1) },
    '/v1/helpdesk/ticket/7': { ticket: ticket(7, 1) },
    '/v1/helpdesk/ticket/5/post': sent.answer,
    '/v1/helpdesk/ticket': { ticket: [ticket(5, 1), ticket(7, 1)] },
  })
  const store = useTicketStore()
  await store.loadTicketList()
  await store.loadTicket(5)
  const reply = store.createPost(5, { text: '№ 2', attachments: [] })
  await store.loadTicket(7)
  sent.arrive()
  await reply
  expect(store.ticket?.post).toHaveLength(1)
  expect(store.ticketList.map(({ post }) => post.length)).toEqual([2, 1])

  backend.answers['/v1/helpdesk/ticket'] = created.answer
  const creation = store.createTicket({ subject: '', text: '', attachments: [] })
  useAuthStore().notifyAboutSwitch()
  created.arrive()
  await expect(creation).rejects.toSatisfy(isAbortError)
  expect([store.ticketList, store.ticket]).toEqual([[], null])
})

test('a refused ticket is not mistaken for an older one of the same words', async () => {
  const letter = { subject: 'Лимиты', text: 'Расширьте', attachments: [] }
  const older = { id: 5, subject: letter.subject, status: 'OPEN', post: [{ ...post(1), text: letter.text }] }
  await fakeBackend({
    '/v1/helpdesk/ticket': (body: object | '') => (body ? Response.json({}, { status: 500 }) : { ticket: [older] }),
  })
  // The list has not been read.
  await expect(useTicketStore().createTicket(letter)).rejects.toThrow()
})

test('refusals say what the customer can do about them', async () => {
  const refuse = (code?: string) => ({ error: { code } })
  const backend = await fakeBackend({ '/v1/helpdesk/ticket': refuse('LONG_TEXT') })
  const store = useTicketStore()
  const create = () => store.createTicket({ subject: '', text: '', attachments: [] })
  await expect(create()).rejects.toThrow('Слишком длинный текст')
  backend.answers['/v1/helpdesk/ticket'] = refuse('EMPTY_QUESTION_INFO')
  await expect(create()).rejects.toThrow('Что-то пошло не так')

  backend.answers['/v1/helpdesk/ticket/7'] = refuse('TICKET_NOT_FOUND')
  await store.removeTicket(7) // gone is gone
  backend.answers['/v1/helpdesk/ticket/7'] = refuse('INTERNAL_ERROR')
  await expect(store.removeTicket(7)).rejects.toThrow('Что-то пошло не так')
})

test('a file stays where its removal is refused, and goes where it is gone already', async () => {
  const path = '/v1/helpdesk/ticket/7'
  const { answers } = await fakeBackend({
    [path]: { ticket: { ...ticket(7), post: [{ ...post(1), attachment: [{ id: 3, name: 'a.txt' }] }] } },
  })
  const store = useTicketStore()
  await store.loadTicket(7)
  const files = () => store.ticket?.post[0]?.attachment.length
  for (const [code, left] of [
    ['INTERNAL_ERROR', 1],
    ['ATTACHMENT_NOT_FOUND', 0],
  ] as const) {
    answers[`${path}/attachment/3`] = { error: { code } }
    await store.removeAttachment(3, 1, 7)
    expect(files(), code).toBe(left)
  }
})
