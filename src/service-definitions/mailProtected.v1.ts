import { defineService, get, type Empty } from './defineService'

export interface MailDomainInfo {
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
  has_smtp_blocked_mailbox?: boolean
}

export class DomainServiceHttpClient extends defineService('zorun.mailProtected.v1.domain.DomainServiceHttpClient', {
  getDomains: get<Empty, { domain?: MailDomainInfo[] }>('/v1/mail-protected/domain'),
}) {}
