import { createServiceClient } from '@/core/transport/clients'
import { DomainServiceHttpClient, type MailDomainInfo } from '@/service-definitions/mailProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'

const toMailDomain = (info: MailDomainInfo) => ({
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

export const useMailDomainsStore = defineTopicStore('mailDomains', () => ({
  /** Only reads: the sites join it to their own list. */
  async loadDomainsList(options?: RequestOptions) {
    const { domain = [] } = await createServiceClient(DomainServiceHttpClient).getDomains({}, options)
    return domain.map(toMailDomain)
  },
}))
