/** The mail service's records as the screens use them: flat, and with a value in every field. */
import {
  ImapTaskStatus,
  type ImapSyncTask,
  type MailboxInfo,
  type MailboxSettingsInfo,
  type MailDomainInfo,
  type MailDomainParamsInfo,
  type OfMailbox,
} from '@/service-definitions/mailProtected.v1'

export const toMailDomain = (info: MailDomainInfo) => ({
  id: Number(info.domain_id ?? 0),
  fqdn: info.fqdn ?? '',
  /** Bytes. */
  domain_size: Number(info.domain_size ?? 0),
  /** Messages. */
  domain_count: info.domain_count ?? 0,
  /** Mailboxes. */
  mail_count: info.email_count ?? 0,
  smtp_blocked: info.smtp_blocked ?? false,
  has_smtp_blocked_mailbox: info.has_smtp_blocked_mailbox ?? false,
})
export type MailDomain = ReturnType<typeof toMailDomain>

export const toDomainParams = (info: MailDomainParamsInfo = {}) => ({
  id: Number(info.domain_id ?? 0),
  domain: info.domain ?? '',
  /** The address that gets the letters to mailboxes that don't exist; empty: none. */
  domain_mail: info.email ?? '',
  spam_value: info.spam_sensitivity ?? 0,
  spam_status: info.spam_filter_enabled ? 1 : 0,
})

export const toMailbox = (info: MailboxInfo) => ({
  /** The id of its domain. */
  id: Number(info.domain_id ?? 0),
  fqdn: info.domain ?? '',
  /** What stands before the "@". */
  mailbox: info.mailbox ?? '',
  email: info.email ?? '',
  /** Bytes. */
  size: Number(info.used_bytes ?? 0),
  /** Messages. */
  count: info.message_count ?? 0,
  smtp_blocked: info.smtp_blocked ?? false,
})
export type MailboxRecord = ReturnType<typeof toMailbox>

/** How requests name a mailbox. */
export const keyOf = ({ id, mailbox }: MailboxRecord): OfMailbox => ({ domain_id: String(id), mailbox })

export const toSettings = (info: MailboxSettingsInfo = {}) => ({
  autoreply_status: info.autoreply_status?.enabled ?? false,
  autoreply_text: info.autoreply_message?.text ?? '',
  filter_status: info.spam_filter?.enabled ?? false,
  forward_status: info.forward?.enabled ?? false,
  forward_keep_messages: info.keep_mail_on_forward?.enabled ?? false,
})
export type MailboxSettings = ReturnType<typeof toSettings>

const toSwitch = (enabled?: boolean) => (enabled === undefined ? undefined : { enabled })

/** What is not among the changes is not sent. */
export const toSettingsInfo = (changes: Partial<MailboxSettings>): MailboxSettingsInfo => ({
  autoreply_status: toSwitch(changes.autoreply_status),
  autoreply_message: changes.autoreply_text === undefined ? undefined : { text: changes.autoreply_text },
  spam_filter: toSwitch(changes.filter_status),
  forward: toSwitch(changes.forward_status),
  keep_mail_on_forward: toSwitch(changes.forward_keep_messages),
})

/** Addresses that one mailbox can forward to. */
export const FORWARD_LIMIT = 9999

export const toSyncRecord = (task: ImapSyncTask) => ({
  imap_sync_id: Number(task.task_id ?? 0),
  imap_login: task.source_imap_login ?? '',
  /** The own folder that gets the letters. */
  imap_ddir: task.destination_directory ?? '',
  /** It is still copying. */
  imap_status: task.status === ImapTaskStatus.PENDING,
  last_sync: task.last_sync ?? '',
})
export type ImapSyncRecord = ReturnType<typeof toSyncRecord>

/** "s" is the source, "d" the destination. The service never tells the password. */
export const toSyncEdit = (task: ImapSyncTask) => ({
  id: Number(task.task_id ?? 0),
  s_login: task.source_imap_login ?? '',
  s_pass: '',
  s_addr: task.source_imap_host ?? '',
  d_dir: task.destination_directory ?? '',
  mailbox: task.destination_mailbox ?? '',
  domain_id: Number(task.destination_domain_id ?? 0),
})
export type ImapSyncEdit = ReturnType<typeof toSyncEdit>

/** An outside mailbox, and the password of the own one that gets its letters. */
export interface ImapAccess {
  address: string
  password: string
  imap: string
  passwordSelf: string
}
