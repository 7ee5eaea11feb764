import { DomainServiceHttpClient } from '@/service-definitions/mailProtected.v1'
import { hosting } from '../account/hosting'
import { implement } from '../server/implement'

export default implement(DomainServiceHttpClient, {
  getDomains: (_, world) => ({
    domain: hosting(world).domains.map(({ id, fqdn, smtpBlock }) => ({
      domain_id: id,
      fqdn,
      domain_size: 0,
      domain_count: 0,
      email_count: smtpBlock ? 1 : 0,
      smtp_blocked: smtpBlock === 'domain',
      has_smtp_blocked_mailbox: smtpBlock !== undefined,
    })),
  }),
})
