/*
 * Runs the demo's mail section: default mailboxes of domains, mailboxes and their settings,
 * forwards, and imports from outside IMAP accounts. The state is the mailbox list in mail(world);
 * lookups return the live objects, which handlers change in place, while toInfo and toTask shape
 * what is sent back. A missing object generally ends in a 404 through the known helpers, and a
 * rule that is broken is answered with a named refusal. Imports finish later, when a job adds
 * messages to the mailbox. The webmail page at the end works from the posted fields alone.
 */
import { toAsciiDomain } from '@/core/text/domainNames'
import { escapeHtml } from '@/core/text/html'
import {
  DomainServiceHttpClient,
  ForwardServiceHttpClient,
  IMAP_HOSTS,
  ImapSyncServiceHttpClient,
  MailboxServiceHttpClient,
  type MailboxInfo,
  type OfMailbox,
} from '@/service-definitions/mailProtected.v1'
import { initialPassword } from '../account/access'
import { customer } from '../account/customer'
import { findDomain } from '../account/hosting'
import {
  addressOf,
  forwardLimit,
  mail,
  mailboxesOf,
  mailDomains,
  newMailbox,
  sumOf,
  type Mailbox,
  type MailImport,
} from '../account/mail'
import { moscowTime } from '../server/dates'
import { implement, implementOpenPath, refuse, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, type World } from '../server/world'

const isAddress = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)
/**
 * Brings an address to the form used for comparison: trimmed, lower case, domain passed through
 * toAsciiDomain. Code here compares the result directly with addressOf, so the two must keep the
 * same form.
 */
const toKey = (address: string) => toAsciiDomain(address.trim().toLowerCase())

const knownDomain = (world: World, id: string, call: Call) => findDomain(world, id) ?? call.fail(404)
/**
 * Matches the name exactly. createMailbox stores names in lower case, so a request with capitals
 * would not find such a mailbox.
 */
const findMailbox = (world: World, { domain_id, mailbox }: OfMailbox) =>
  mail(world).mailboxes.find(({ domain, name }) => String(domain.id) === domain_id && name === mailbox)
const known = (world: World, which: OfMailbox, call: Call) => findMailbox(world, which) ?? call.fail(404)

const domains = implement(DomainServiceHttpClient, {
  getDomains: (_, world) => ({
    domain: mailDomains(world).map((domain) => {
      // Sizes and counts are summed from the mailboxes on each request, so there is no stored
      // total to keep in step.
      const mailboxes = mailboxesOf(world, domain)
      return {
        domain_id: String(domain.id),
        fqdn: domain.fqdn,
        domain_size: String(sumOf(mailboxes, 'bytes')),
        domain_count: sumOf(mailboxes, 'messages'),
        email_count: mailboxes.length,
        smtp_blocked: domain.smtpBlock === 'domain',
        has_smtp_blocked_mailbox: mailboxes.some(({ isBlocked }) => isBlocked),
      }
    }),
  }),
  getDomainParams({ domain_id }, world, call) {
    const domain = knownDomain(world, domain_id, call)
    const chosen = mailboxesOf(world, domain).find(({ isDomainMail }) => isDomainMail)
    return { domain_params: { domain_id, domain: domain.fqdn, email: chosen && addressOf(chosen) } }
  },
  setDomainDefaultMailbox({ domain_id, email }, world, call) {
    const domain = knownDomain(world, domain_id, call)
    if (!isAddress(email)) return refuse('EMAIL_INVALID')
    // The @ in the suffix matters: without it an address at myshop.example would pass for
    // shop.example.
    if (!toKey(email).endsWith(`@${domain.fqdn}`)) return refuse('NOT_CURRENT_DOMAIN')
    const mailboxes = mailboxesOf(world, domain)
    const chosen = mailboxes.find((mailbox) => addressOf(mailbox) === toKey(email))
    if (!chosen) return refuse('MAILBOX_NOT_FOUND')
    // A mailbox with forwarding switched on cannot become the one that collects the domain's mail.
    if (chosen.settings.forward?.enabled) return refuse('FORWARD_ENABLED')
    // Sets the flag on the chosen mailbox and clears it on the others in one pass, keeping at most
    // one default per domain. getDomainParams relies on that, as it takes the first match.
    for (const mailbox of mailboxes) mailbox.isDomainMail = mailbox === chosen
    return { success: true }
  },
  resetDomainDefaultMailbox({ domain_id }, world, call) {
    const mailboxes = mailboxesOf(world, knownDomain(world, domain_id, call))
    // With no default chosen there is nothing to reset, and the answer is 404.
    const chosen = mailboxes.find(({ isDomainMail }) => isDomainMail) ?? call.fail(404)
    chosen.isDomainMail = false
    return {}
  },
})

/**
 * Picks the fields that may leave the store; the password, folders, forwards and imports are not
 * among them.
 */
const toInfo = (mailbox: Mailbox): MailboxInfo => ({
  domain_id: String(mailbox.domain.id),
  domain: mailbox.domain.fqdn,
  mailbox: mailbox.name,
  email: addressOf(mailbox),
  used_bytes: String(mailbox.bytes),
  message_count: mailbox.messages,
  smtp_blocked: mailbox.isBlocked,
  forward: mailbox.settings.forward,
  keep_mail_on_forward: mailbox.settings.keep_mail_on_forward,
  spam_filter: mailbox.settings.spam_filter,
})

/**
 * Returns the first fault or undefined. Length must be 8 to 64, with a lower-case letter, a
 * capital and a digit. Names of three characters or fewer are not searched for: Bob12345 is
 * accepted for mailbox bob, while Anna2024x is refused for mailbox anna.
 */
function passwordFault(password: string, { name, domain }: Mailbox) {
  if (password.length > 64) return 'PASSWORD_TOO_LONG'
  if (password.length < 8 || ![/[a-z]/, /[A-Z]/, /\d/].every((kind) => kind.test(password))) return 'PASSWORD_TOO_WEAK'
  const isTelling = [name, domain.fqdn].some((part) => part.length > 3 && password.toLowerCase().includes(part))
  return isTelling ? 'PASSWORD_CONTAINS_FQDN_OR_MAILBOX' : undefined
}

const mailboxes = implement(MailboxServiceHttpClient, {
  getMailboxes: ({ domain_id }, world, call) => ({
    mailbox: mailboxesOf(world, knownDomain(world, domain_id, call)).map(toInfo),
  }),
  createMailbox({ domain_id, mailbox: name, password }, world, call) {
    // The mailbox is built before any check because the name and password checks read it. It joins
    // the world only at the push below, so a refusal leaves the list as it was.
    const created = newMailbox(knownDomain(world, domain_id, call), name.toLowerCase(), { password })
    if (!/^[a-z\d][\w.-]{0,63}$/.test(created.name)) return refuse('INVALID_MAILBOX_NAME')
    if (findMailbox(world, { domain_id, mailbox: created.name })) return refuse('MAILBOX_ALREADY_EXISTS')
    // The free plan allows one mailbox across all domains, not one for each.
    if (customer(world).plan.group === 'free' && mail(world).mailboxes.length) return refuse('LIMIT_EXCEEDED')
    const fault = passwordFault(password, created)
    if (fault) return refuse(fault)
    mail(world).mailboxes.push(created)
    return { mailbox: {} }
  },
  deleteMailbox(which, world, call) {
    const mailbox = known(world, which, call)
    mail(world).mailboxes = mail(world).mailboxes.filter((other) => other !== mailbox)
    // Deleting a blocked mailbox also clears the block noted on its domain.
    if (mailbox.isBlocked) mailbox.domain.smtpBlock = undefined
    return {}
  },
  getMailboxSettings: (which, world, call) => ({ settings: known(world, which, call).settings }),
  // Merges the sent fields into the stored settings, so fields left out keep their values. The
  // domain id and mailbox name are taken out first, or they would be saved as settings.
  updateMailboxSettings: ({ domain_id, mailbox, ...changes }, world, call) => ({
    settings: Object.assign(known(world, { domain_id, mailbox }, call).settings, changes),
  }),
  changePassword({ new_password, ...which }, world, call) {
    const mailbox = known(world, which, call)
    // Reuse is tested before strength, so repeating the current password is always reported as
    // reuse.
    const fault = new_password === mailbox.password ? 'PASSWORD_ALREADY_USED' : passwordFault(new_password, mailbox)
    if (fault) return refuse(fault)
    mailbox.password = new_password
    return { success: true }
  },
  createAuthToken(which, world, call) {
    // Called only for its 404. The two values returned are random and are not stored.
    known(world, which, call)
    return { token: crypto.randomUUID(), service_key: crypto.randomUUID() }
  },
})

const forwards = implement(ForwardServiceHttpClient, {
  getForwards: (which, world, call) => ({ forward: known(world, which, call).forwards.map((email) => ({ email })) }),
  createForward({ email: typed, ...which }, world, call) {
    const { forwards } = known(world, which, call)
    const email = typed.trim()
    if (!isAddress(email)) return refuse('INVALID_EMAIL')
    if (forwards.some((other) => toKey(other) === toKey(email))) return refuse('FORWARD_ALREADY_EXISTS')
    if (forwards.length >= forwardLimit) return refuse('FORWARD_LIMIT_EXCEEDED')
    forwards.push(email)
    return { forward: {} }
  },
  deleteForward({ email, ...which }, world, call) {
    const mailbox = known(world, which, call)
    // Removal needs the exact stored spelling, which is the one getForwards returns.
    if (!mailbox.forwards.includes(email)) call.fail(404)
    mailbox.forwards = mailbox.forwards.filter((other) => other !== email)
    return {}
  },
})

/** Every outside mailbox has the demo's password. */
function loginFault(mailbox: Mailbox, login: string, password: string) {
  if (toKey(login) === addressOf(mailbox)) return 'SAME_MAILBOX_SYNC'
  return password === initialPassword ? undefined : 'IMAP_AUTH_FAILED'
}
/**
 * No connection is made: a host counts as reachable when its name starts with "imap.".
 */
const hostFault = (host: string) => (host.startsWith('imap.') ? undefined : 'IMAP_CONNECTION_FAILED')

/**
 * Import requests may carry only a task id, so all mailboxes are searched and the owner is
 * returned beside the task.
 */
function knownImport(world: World, id: string, call: Call) {
  const all = mail(world).mailboxes.flatMap((mailbox) => mailbox.imports.map((task) => ({ mailbox, task })))
  return all.find(({ task }) => String(task.id) === id) ?? call.fail(404)
}
const toTask = ({ id, login, folder }: MailImport) => ({
  task_id: String(id),
  source_imap_login: login,
  destination_directory: folder,
})

const imports = implement(ImapSyncServiceHttpClient, {
  getImapServer({ email }) {
    const domain = toKey(email).split('@').at(-1)!
    // Strips "imap.", and also "mail." when a dotted name still follows: imap.mail.site.com is
    // matched as site.com, but imap.mail.com as mail.com.
    const preset = Object.values(IMAP_HOSTS).find((host) => host.replace(/^imap\.(mail\.(?=.+\.))?/, '') === domain)
    // Unlisted domains ending in .example get a made-up host that hostFault accepts; others get an
    // empty string.
    return { imap_server: preset ?? (domain.endsWith('.example') ? `imap.${domain}` : '') }
  },
  checkImapLogin({ imap_login, imap_password, imap_address, password_self, ...which }, world) {
    const mailbox = findMailbox(world, which)
    if (!mailbox) return refuse('MAILBOX_NOT_FOUND')
    // An import is edited without the own password.
    if (password_self && password_self !== mailbox.password) return refuse('INVALID_DESTINATION_PASSWORD')
    // The host is judged first, so a wrong host hides a wrong login or password.
    const fault = hostFault(imap_address) ?? loginFault(mailbox, imap_login, imap_password)
    return fault ? refuse(fault) : { success: true }
  },
  getImapFolders({ password_self, ...which }, world) {
    const mailbox = findMailbox(world, which)
    if (!mailbox) return refuse('MAILBOX_NOT_FOUND')
    if (password_self !== mailbox.password) return refuse('INVALID_DESTINATION_PASSWORD')
    return { folder_list: { folder: mailbox.folders } }
  },
  createImapTask(request, world) {
    const { source_login: login, source_address: host } = request
    const mailbox = findMailbox(world, request)
    if (!mailbox) return refuse('MAILBOX_NOT_FOUND')
    if (request.password_self !== mailbox.password) return refuse('INVALID_DESTINATION_PASSWORD')
    const fault = hostFault(host) ?? loginFault(mailbox, login, request.source_password)
    if (fault) return refuse(fault)
    // One source login can be imported into a given mailbox only once, whatever its host or
    // folder.
    if (mailbox.imports.some((other) => toKey(other.login) === toKey(login))) return refuse('TASK_ALREADY_EXISTS')
    const task: MailImport = { id: nextId(), login, host, folder: request.destination_directory || 'INBOX' }
    mailbox.imports.push(task)
    // The destination folder is added if new, so that getImapFolders offers it from then on.
    if (!mailbox.folders.includes(task.folder)) mailbox.folders.push(task.folder)
    startJob(world, 20_000, () => {
      // The import may have been deleted while the job was waiting; without this test its messages
      // would still be added. The list is read afresh because deleteImapTask replaces the array.
      if (!mailbox.imports.includes(task)) return
      task.lastRun = moscowTime()
      mailbox.messages += 640
      mailbox.bytes += 210_000_000
    })
    return { task: {} }
  },
  // An import is pending until its job writes lastRun; after that the status is left out and the
  // time is given.
  getImapTasks: (which, world, call) => ({
    task: known(world, which, call).imports.map((task) => ({
      ...toTask(task),
      status: task.lastRun ? undefined : ('PENDING' as const),
      last_sync: task.lastRun,
    })),
  }),
  getImapTask({ task_id }, world, call) {
    const { mailbox, task } = knownImport(world, task_id, call)
    const destination = { destination_domain_id: String(mailbox.domain.id), destination_mailbox: mailbox.name }
    return { task: { ...toTask(task), source_imap_host: task.host, ...destination } }
  },
  deleteImapTask({ task_id }, world, call) {
    const { mailbox, task } = knownImport(world, task_id, call)
    mailbox.imports = mailbox.imports.filter((other) => other !== task)
    return {}
  },
  updateImapTask({ task_id, imap_login, imap_password, imap_address, imap_directory }, world, call) {
    const { mailbox, task } = knownImport(world, task_id, call)
    const fault = loginFault(mailbox, imap_login, imap_password)
    if (fault) return refuse(fault)
    Object.assign(task, { login: imap_login, host: imap_address, folder: imap_directory })
    return { task: {} }
  },
})

/** Tells which fields have arrived, never what they hold. */
const webmail = implementOpenPath('POST', '/webmail/index.php', (fields) => {
  // Field names are the sender's own text, so they are escaped before being placed in the page.
  const items = Object.keys(fields).map((name) => `<li>${escapeHtml(name)}</li>`)
  return `<!doctype html><html lang="en"><title>Webmail</title><h1>Webmail</h1><ul>${items.join('')}</ul></html>`
})

export default [...domains, ...mailboxes, ...forwards, ...imports, ...webmail]
