/** The account's mailboxes. Its mail domains are those of the hosting that lie below no other. */
import { toAsciiDomain } from '@/core/text/domainNames'
import type { MailboxSettingsInfo } from '@/service-definitions/mailProtected.v1'
import { moscowTime } from '../server/dates'
import { nextId, worldState, type World } from '../server/world'
import { initialPassword } from './access'
import { customer, customerFacts } from './customer'
import { hosting, type HostedDomain } from './hosting'

export interface MailImport {
  id: number
  login: string
  host: string
  folder: string
  /** Absent while the first copy is being made. */
  lastRun?: string
}
export interface Mailbox {
  domain: HostedDomain
  name: string
  password: string
  bytes: number
  messages: number
  /** It gets the letters to those addresses of its domain that don't exist. */
  isDomainMail?: boolean
  isBlocked?: boolean
  settings: MailboxSettingsInfo
  forwards: string[]
  folders: string[]
  imports: MailImport[]
}

export const forwardLimit = 9_999
const megabyte = 1024 ** 2

/**
 * `facts` is spread last, so whatever the caller gives replaces a default. The default arrays and
 * settings are made anew on each call, so mailboxes never share them.
 */
export const newMailbox = (domain: HostedDomain, name: string, facts: Partial<Mailbox> = {}): Mailbox => ({
  domain,
  name,
  password: initialPassword,
  bytes: 0,
  messages: 0,
  settings: {},
  forwards: [],
  folders: ['INBOX', 'Archive', 'Drafts', 'Sent'],
  imports: [],
  ...facts,
})

const forwarding = (forwards: string[]) => ({
  forwards,
  settings: { forward: { enabled: true }, keep_mail_on_forward: { enabled: true } },
})
const finishedImport = (login: string): MailImport => ({
  id: nextId(),
  login,
  host: 'imap.other-host.example',
  folder: 'Archive',
  lastRun: moscowTime(),
})
/**
 * Counts from 1, not 0: `many(3, make)` calls `make` with 1, 2 and 3.
 */
const many = <Item>(length: number, make: (number: number) => Item) =>
  Array.from({ length }, (_, index) => make(index + 1))

function firstMailboxes(world: World) {
  const { login } = world
  const { domains } = hosting(world)
  /** Together they fill what the account's kind says it has used. */
  const filled = (share: number, messages: number) => ({
    bytes: Math.round((customer(world).usage.mailSize ?? 0) * megabyte * share),
    messages,
  })
  // Keyed by fqdn, then by mailbox name. A key must equal the domain's `fqdn` exactly, hence the
  // ASCII form of the Cyrillic name; an entry whose domain the hosting lacks is passed over. The
  // five shares add up to 1: of 1,000 MB used, `orders` gets 0.3, or 314,572,800 bytes.
  const plan: Record<string, Record<string, Partial<Mailbox>>> = {
    [`shop-${login}.example`]: {
      info: { ...filled(0.6, 8_412), isDomainMail: true },
      orders: { ...filled(0.3, 3_150), ...forwarding(['manager@other-host.example', 'warehouse@other-host.example']) },
      director: { ...filled(0.06, 431), imports: [finishedImport(toAsciiDomain('director@старая-почта.рф'))] },
    },
    [toAsciiDomain(`магазин-${login}.рф`)]: { hello: filled(0.03, 96) },
    [`global-${login}.com`]: { office: filled(0.01, 21) },
    [`old-forum-${login}.example`]: { admin: {} },
  }
  // One mailbox forwards to exactly `forwardLimit` addresses, and 500 more are empty.
  if (world.kind === 'agency')
    plan['client1.example'] = {
      news: { ...filled(1, 52_000), ...forwarding(many(forwardLimit, (n) => `reader${n}@other-host.example`)) },
      archive: { imports: many(301, (n) => finishedImport(`staff${n}@other-host.example`)) },
      ...Object.fromEntries(many(500, (n) => [`staff${n}`, {}])),
    }
  // The blocked `robot` depends only on the domain's `smtpBlock`, so a domain without a plan can
  // have it too.
  return domains.flatMap((domain) => [
    ...Object.entries(plan[domain.fqdn] ?? {}).map(([name, facts]) => newMailbox(domain, name, facts)),
    ...(domain.smtpBlock === 'mailbox' ? [newMailbox(domain, 'robot', { isBlocked: true })] : []),
  ])
}

export const mail = worldState((world) => ({ mailboxes: firstMailboxes(world) }))

/**
 * Domains are compared as objects, not by name: pass the one that `hosting` holds, as a copy
 * matches nothing.
 */
export const mailboxesOf = (world: World, domain: HostedDomain) =>
  mail(world).mailboxes.filter((mailbox) => mailbox.domain === domain)

export const addressOf = ({ name, domain }: Mailbox) => `${name}@${domain.fqdn}`

export const sumOf = (mailboxes: Mailbox[], what: 'bytes' | 'messages') =>
  mailboxes.reduce((sum, mailbox) => sum + mailbox[what], 0)

/**
 * Drops a domain if any name above it is hosted too, even several levels up. For
 * `blog.shop.example` the loop looks up `shop.example`, then `example`; the slice starts after the
 * current label, so a domain never counts as its own parent.
 */
export function mailDomains(world: World) {
  const { domains } = hosting(world)
  const names = new Set(domains.map(({ fqdn }) => fqdn))
  const hasParent = (labels: string[]) => labels.some((_, index) => names.has(labels.slice(index + 1).join('.')))
  return domains.filter(({ fqdn }) => !hasParent(fqdn.split('.')))
}

// Mailboxes whose domain has left the hosting may still be in the list, but they don't count
// towards the usage. The sum goes back from bytes to whole megabytes.
customerFacts((world) => {
  const kept = mail(world).mailboxes.filter(({ domain }) => hosting(world).domains.includes(domain))
  return { usage: { mailSize: Math.round(sumOf(kept, 'bytes') / megabyte) } }
})
