/*
 * Types and HTTP clients for the mail of the customer's domains: domain settings, mailboxes,
 * forwarding and the copying of mail from other providers over IMAP. A domain's id leads to its
 * mailboxes, and the id together with a mailbox name addresses the settings, forwards and sync
 * tasks. Calls that list refusals answer through `OrRefusal`, with the result beside `error` at
 * the top level. The reply types of the others have no `error` field, so their failures have to be
 * handled by other means.
 */
import {
  asRead,
  confidential,
  defineService,
  del,
  get,
  names,
  post,
  put,
  type Empty,
  type Refusal,
} from './defineService'

/** Asks the other provider's server, which may take its time to say nothing. */
const asksElsewhere = { defaults: { ...asRead.defaults, timeout: 120_000 } }

export interface MailDomainInfo {
  /**
   * May arrive as a number, while requests want `domain_id` as a string: convert it before passing
   * it on.
   */
  domain_id?: number | string
  fqdn?: string
  /** Bytes in all its mailboxes. */
  domain_size?: number | string
  /** Messages. */
  domain_count?: number
  /** Mailboxes. */
  email_count?: number
  /** Nobody of this domain may send mail. */
  smtp_blocked?: boolean
  /**
   * Can be true while `smtp_blocked` is false: a single mailbox is blocked and the rest of the
   * domain still sends.
   */
  has_smtp_blocked_mailbox?: boolean
}

export interface MailDomainParamsInfo {
  domain_id?: number | string
  domain?: string
  /** The mailbox that gets the letters to addresses that don't exist. */
  email?: string
  spam_sensitivity?: number
  spam_filter_enabled?: boolean
}

/**
 * In an update a missing switch means no change, so turning something off takes an explicit
 * `false`: `{ spam_filter: { enabled: false } }` stops the filter and leaves forwarding as it was.
 */
interface Switch {
  enabled?: boolean
}

export interface MailboxSettingsInfo {
  autoreply_status?: Switch
  autoreply_message?: { text?: string }
  spam_filter?: Switch
  forward?: Switch
  keep_mail_on_forward?: Switch
}

/**
 * Carries three of the settings, enough to show them in a list; the autoreply has to be fetched
 * with `getMailboxSettings`.
 */
export interface MailboxInfo extends Pick<MailboxSettingsInfo, 'spam_filter' | 'forward' | 'keep_mail_on_forward'> {
  domain_id?: number | string
  domain?: string
  /** What stands before the "@". */
  mailbox?: string
  email?: string
  used_bytes?: number | string
  message_count?: number
  smtp_blocked?: boolean
}

export interface MailForwardInfo {
  email?: string
}

export const ImapTaskStatus = names('IMAP_TASK_STATUS_UNSPECIFIED', 'PENDING')

/** The list leaves the host and the receiving mailbox out, the single task its status and last run. */
export interface ImapSyncTask {
  /**
   * Needed as a string in `getImapTask`, `updateImapTask` and `deleteImapTask`, though it may come
   * as a number.
   */
  task_id?: number | string
  source_imap_login?: string
  source_imap_host?: string
  destination_domain_id?: number | string
  destination_mailbox?: string
  destination_directory?: string
  status?: keyof typeof ImapTaskStatus
  /** Ready to be shown. */
  last_sync?: string
}

/** What `getImapServer` answers for the addresses of the well-known mail services. */
export const IMAP_HOSTS = {
  yandex: 'imap.yandex.ru',
  mailru: 'imap.mail.ru',
  rambler: 'imap.rambler.ru',
  yahoo: 'imap.mail.yahoo.com',
  gmail: 'imap.gmail.com',
}

export type SetDomainDefaultMailboxErrorCode =
  | 'MAILBOX_NOT_FOUND'
  | 'EMAIL_INVALID'
  | 'NOT_CURRENT_DOMAIN'
  | 'FORWARD_ENABLED'
export type CreateForwardErrorCode = 'INVALID_EMAIL' | 'FORWARD_ALREADY_EXISTS' | 'FORWARD_LIMIT_EXCEEDED'
export type GetImapFoldersErrorCode = 'INVALID_DESTINATION_PASSWORD' | 'IMAP_CONNECTION_FAILED' | 'MAILBOX_NOT_FOUND'
export type UpdateImapTaskErrorCode = 'IMAP_AUTH_FAILED' | 'SAME_MAILBOX_SYNC'
/**
 * The IMAP unions nest: three codes for reading folders, five for checking the login, six for
 * creating a task. A code added to an inner one must therefore be handled by callers of the outer
 * ones too.
 */
export type CheckImapLoginErrorCode = GetImapFoldersErrorCode | UpdateImapTaskErrorCode
export type CreateImapTaskErrorCode = CheckImapLoginErrorCode | 'TASK_ALREADY_EXISTS'
export type ChangePasswordErrorCode =
  | 'PASSWORD_TOO_WEAK'
  | 'PASSWORD_ALREADY_USED'
  | 'PASSWORD_TOO_LONG'
  | 'PASSWORD_CONTAINS_FQDN_OR_MAILBOX'
/**
 * Creation sets the first password as well, so it can fail for the same reasons as
 * `changePassword`.
 */
export type CreateMailboxErrorCode =
  | 'MAILBOX_ALREADY_EXISTS'
  | 'INVALID_MAILBOX_NAME'
  | 'LIMIT_EXCEEDED'
  | ChangePasswordErrorCode

/**
 * `Partial` makes the result optional because a refusal comes without it: `OrRefusal<Success,
 * 'EMAIL_INVALID'>` has an optional `success` and an `error` with that code or CODE_UNSPECIFIED.
 * Only the top level is loosened; a `task` that is present keeps its own shape.
 */
type OrRefusal<Result, Code extends string> = Partial<Result> & { error?: Refusal<Code | 'CODE_UNSPECIFIED'> }
type Success = { success: boolean }

type OfDomain = { domain_id: string }
/**
 * `mailbox` is the part before the "@", not the whole address; the domain's id supplies the rest.
 */
export type OfMailbox = OfDomain & { mailbox: string }
type OfTask = { task_id: string }
/**
 * The account at the other provider, as opposed to `password_self`. `ImapSyncTask` holds no
 * password, so `updateImapTask` needs it entered anew even if just the directory changes.
 */
type ImapLogin = { imap_login: string; imap_password: string; imap_address: string }
/** The password of the receiving mailbox. */
type OwnPassword = { password_self: string }

export class DomainServiceHttpClient extends defineService('zorun.mailProtected.v1.domain.DomainServiceHttpClient', {
  getDomains: get<Empty, { domain?: MailDomainInfo[] }>('/v1/mail-protected/domain'),
  getDomainParams: get<OfDomain, { domain_params?: MailDomainParamsInfo }>(
    '/v1/mail-protected/domain/{domain_id}/params',
  ),
  setDomainDefaultMailbox: put<OfDomain & { email: string }, OrRefusal<Success, SetDomainDefaultMailboxErrorCode>>(
    '/v1/mail-protected/domain/{domain_id}/default-mailbox',
  ),
  resetDomainDefaultMailbox: del<OfDomain, Empty>('/v1/mail-protected/domain/{domain_id}/default-mailbox'),
}) {}

/**
 * A forward has no id: it is deleted by its mailbox and target address, all of which stand in the
 * path.
 */
export class ForwardServiceHttpClient extends defineService('zorun.mailProtected.v1.forward.ForwardServiceHttpClient', {
  createForward: post<OfMailbox & { email: string }, OrRefusal<{ forward: MailForwardInfo }, CreateForwardErrorCode>>(
    '/v1/mail-protected/forward/{domain_id}/{mailbox}',
  ),
  deleteForward: del<OfMailbox & { email: string }, Empty>('/v1/mail-protected/forward/{domain_id}/{mailbox}/{email}'),
  getForwards: get<OfMailbox, { forward?: MailForwardInfo[] }>(
    '/v1/mail-protected/forward/{domain_id}/{mailbox}',
    confidential,
  ),
}) {}

/**
 * A new task usually goes through `getImapServer`, `checkImapLogin`, `getImapFolders` and
 * `createImapTask`, though nothing here enforces that order. The folders are those of the
 * receiving mailbox, as the request carries its password alone. Creation names the account
 * `source_login`, `source_password` and `source_address`, where the check and the update say
 * `imap_login`, `imap_password` and `imap_address`. An edit form needs `getImapTask` for the host;
 * the status comes from the list.
 */
export class ImapSyncServiceHttpClient extends defineService(
  'zorun.mailProtected.v1.imapSync.ImapSyncServiceHttpClient',
  {
    getImapServer: get<{ email: string }, { imap_server?: string }>(
      '/v1/mail-protected/imap-sync/server/{email}',
      confidential,
    ),
    checkImapLogin: post<OfMailbox & ImapLogin & OwnPassword, OrRefusal<Success, CheckImapLoginErrorCode>>(
      '/v1/mail-protected/imap-sync/check-login',
      asksElsewhere,
    ),
    getImapFolders: post<
      OfMailbox & OwnPassword,
      OrRefusal<{ folder_list: { folder?: string[] } }, GetImapFoldersErrorCode>
    >('/v1/mail-protected/imap-sync/folders', asksElsewhere),
    createImapTask: post<
      OfMailbox &
        OwnPassword &
        Record<'source_login' | 'source_password' | 'source_address' | 'destination_directory', string>,
      OrRefusal<{ task: ImapSyncTask }, CreateImapTaskErrorCode>
    >('/v1/mail-protected/imap-sync/tasks'),
    getImapTasks: get<OfMailbox, { task?: ImapSyncTask[] }>('/v1/mail-protected/imap-sync/tasks', confidential),
    getImapTask: get<OfTask, { task?: ImapSyncTask }>('/v1/mail-protected/imap-sync/tasks/{task_id}', confidential),
    deleteImapTask: del<OfTask, Empty>('/v1/mail-protected/imap-sync/tasks/{task_id}'),
    updateImapTask: put<
      OfTask & ImapLogin & { imap_directory: string },
      OrRefusal<{ task: ImapSyncTask }, UpdateImapTaskErrorCode>
    >('/v1/mail-protected/imap-sync/tasks/{task_id}'),
  },
) {}

/**
 * `createMailbox` and `getMailboxes` share a path without placeholders, so the domain's id has to
 * be in the request itself. The reply to `updateMailboxSettings` can replace the settings held by
 * the caller, with no second read.
 */
export class MailboxServiceHttpClient extends defineService('zorun.mailProtected.v1.mailbox.MailboxServiceHttpClient', {
  createMailbox: post<OfMailbox & { password: string }, OrRefusal<{ mailbox: MailboxInfo }, CreateMailboxErrorCode>>(
    '/v1/mail-protected/mailbox',
  ),
  deleteMailbox: del<OfMailbox, Empty>('/v1/mail-protected/mailbox/{domain_id}/{mailbox}'),
  getMailboxes: get<OfDomain, { mailbox?: MailboxInfo[] }>('/v1/mail-protected/mailbox'),
  getMailboxSettings: get<OfMailbox, { settings?: MailboxSettingsInfo }>(
    '/v1/mail-protected/mailbox/{domain_id}/{mailbox}/settings',
    confidential,
  ),
  /** Takes only what changes, and answers with all. */
  updateMailboxSettings: put<OfMailbox & MailboxSettingsInfo, { settings?: MailboxSettingsInfo }>(
    '/v1/mail-protected/mailbox/{domain_id}/{mailbox}/settings',
  ),
  changePassword: post<OfMailbox & { new_password: string }, OrRefusal<Success, ChangePasswordErrorCode>>(
    '/v1/mail-protected/mailbox/{domain_id}/{mailbox}/change-password',
  ),
  /** With these two the webmail opens the mailbox without its password. */
  createAuthToken: post<OfMailbox, { token?: string; service_key?: string }>(
    '/v1/mail-protected/mailbox/{domain_id}/{mailbox}/auth-token',
  ),
}) {}
