/** A site with its domains as the panel's screens know it. */
import type { MailDomain } from '@/hosting/mail'
import { toShownName } from '@/core/text/domainNames'
import { SslStatus } from '@/service-definitions/domains.legacy'
import type { Profiler } from '@/service-definitions/site.v1'
import type * as service from '@/service-definitions/siteProtected.v1'

export { SslStatus }

export interface SiteDomain extends service.SiteDomain {
  profiler_enabled: boolean
  /** Only visits from this address are measured. */
  profiler_allowed_ip: string
  profiler_enabled_at: string
  /** The mail domain of the same name may not send. */
  smtp_blocked: boolean
  /** One mailbox of that mail domain may not send. */
  smtp_mailbox_blocked: boolean
}
export interface Site extends service.Site {
  domains: SiteDomain[]
}

/** Web-server templates that restrict a domain. */
export const NginxTemplate = {
  DefaultZorunOk: 'default_zorunok',
  DefaultZorunOkRequestRate: 'default_zorunok_request_rate',
  Cache: 'cache',
  Disable: 'disable',
  DDoS: 'ddos',
  DDoSNotLimitGet: 'ddos_not_limit_get',
  Overloaded: 'overloaded',
  ShellBlock: 'shell_block',
  Viruses: 'viruses',
} as const
const restrictingTemplates = new Set<string | undefined>(Object.values(NginxTemplate))

/** Puts together what three services know. Nothing is left out, the provider's technical domains neither. */
export function joinSites(
  sites: service.Site[] = [],
  mailDomains: MailDomain[] = [],
  profilers: Profiler[] = [],
): Site[] {
  const mail = new Map(mailDomains.map((domain) => [domain.fqdn, domain]))
  const profilerOf = new Map(profilers.map((profiler) => [String(profiler.domain_id ?? ''), profiler]))
  return sites.map((site) => ({
    ...site,
    domains: (site.domains ?? []).map((domain) => {
      const profiler = profilerOf.get(String(domain.id))
      const mailDomain = mail.get(domain.fqdn ?? '')
      return {
        ...domain,
        profiler_enabled: profiler !== undefined,
        profiler_allowed_ip: profiler?.allowed_ip ?? '',
        profiler_enabled_at: profiler?.created_at ?? '',
        smtp_blocked: Boolean(mailDomain?.smtp_blocked),
        smtp_mailbox_blocked: Boolean(mailDomain?.has_smtp_blocked_mailbox),
      }
    }),
  }))
}

export const isNginxRestricted = ({ nginx_template }: SiteDomain) => restrictingTemplates.has(nginx_template)
export const isDomainRestricted = (domain: SiteDomain) =>
  isNginxRestricted(domain) || domain.smtp_blocked || domain.smtp_mailbox_blocked
export const hasDomainSsl = ({ ssl_status }: SiteDomain) => Boolean(ssl_status) && ssl_status !== SslStatus.None
export const getSiteFqdns = ({ domains }: service.Site) => (domains ?? []).map(({ fqdn }) => fqdn ?? '')
/** The names by which a search finds a domain: as the customer reads it, and in its "xn--" form. */
export const namesOf = ({ fqdn = '' }: service.SiteDomain) => [toShownName(fqdn).toLowerCase(), fqdn]
