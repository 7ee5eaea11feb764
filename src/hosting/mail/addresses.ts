import { toShownName } from '@/core/text/domainNames'
import type { MailboxRecord } from './mailModel'

/** What stands before the last "@", and what after it. */
export function splitEmail(email: string): [string, string] {
  const at = email.lastIndexOf('@')
  return at < 0 ? [email, ''] : [email.slice(0, at), email.slice(at + 1)]
}

const comparable = (name: string) => toShownName(name.trim().toLowerCase())

/** For domains, mailboxes and whole addresses: neither case, nor blanks around them, nor "xn--" spelling tell them apart. */
export const isSameName = (one: string, other: string) => comparable(one) === comparable(other)

export const mailboxPath = ({ email }: MailboxRecord, page: 'settings' | 'synchronization') =>
  `/mail/${encodeURIComponent(email).replaceAll('%40', '@')}/${page}`
