/** One-time codes. They are always the same; what was "sent" where is written to the console. */
import { nextId, worldState, type World } from '../server/world'

const longestCode = '12345678'
const hour = 3_600_000
const lifetime = 600_000
const maxSent = 10
const maxWrong = 5

interface Sent {
  id: number
  code: string
  at: number
}
interface Book {
  sent?: Sent
  /** Moments within the last hour. */
  sentAt: number[]
  wrongAt: number[]
}
const books = worldState(() => new Map<string, Book>())

const recent = (moments: number[]) => moments.filter((moment) => moment > Date.now() - hour)

/** What the code is for ("sign-in", "recovery" …) has its own count of sent and wrong ones. */
function bookOf(world: World, purpose: string) {
  const all = books(world)
  const book = all.get(purpose) ?? { sentAt: [], wrongAt: [] }
  all.set(purpose, book)
  book.sentAt = recent(book.sentAt)
  book.wrongAt = recent(book.wrongAt)
  return book
}

/** The id of the sent code; nothing when too many were sent within the hour. */
export function sendCode(
  world: World,
  purpose: string,
  destination: string,
  digits: 4 | 6 | 8 = 6,
  limit = maxSent,
): number | undefined {
  const book = bookOf(world, purpose)
  if (book.sentAt.length >= limit) return undefined
  book.sentAt.push(Date.now())
  book.sent = { id: nextId(), code: longestCode.slice(0, digits), at: Date.now() }
  console.log(`[demo provider] ${world.login}: code for ${purpose} sent to ${destination}: ${book.sent.code}`)
  return book.sent.id
}

export type CodeCheck = 'right' | 'wrong' | 'expired' | 'limit'

/** A right code stays right until it is taken with `spendCode`. */
export function checkCode(
  world: World,
  purpose: string,
  typed: string,
  isRight = (sent: Sent | undefined) => sent?.code === typed.trim(),
): CodeCheck {
  const book = bookOf(world, purpose)
  if (book.wrongAt.length >= maxWrong) return 'limit'
  if (book.sent && book.sent.at + lifetime < Date.now()) return 'expired'
  if (isRight(book.sent)) return 'right'
  book.wrongAt.push(Date.now())
  return 'wrong'
}

/** The code is spent and the counts begin anew. */
export const spendCode = (world: World, purpose: string) => books(world).delete(purpose)

export const hidePhone = (phone: string) => phone.replace(/\d(?=(?:\D*\d){2})(?<=(?:\d\D*){5})/g, '*')
export const hideEmail = (email: string) => email.replace(/^(.{2}).*(?=@)/, '$1***')
