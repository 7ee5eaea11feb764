import type { Awstats, DomainEntry, DomainSettings, FtpLogFile, SubdomainEntry } from '@/service-definitions/logs.v1'
import { startsWithWildcard } from '@/uikit/fields/validators'

const toInteger = (value: unknown) => Number(value) || 0

const toOption = ({ id, fqdn, linked }: SubdomainEntry) => ({
  id: toInteger(id),
  fqdn: fqdn ?? '',
  linked: Boolean(linked),
})
export type WebLogDomainOption = ReturnType<typeof toOption>

/** Each domain, followed by its subdomains. */
export const toDomainOptions = (domains: DomainEntry[]) =>
  domains.flatMap((domain) => [domain, ...(domain.subdomain ?? [])]).map(toOption)

/** The state of AWStats. Without a record it isn't installed. */
export const toAwstatsState = (awstats?: Awstats) => ({
  status: Boolean(awstats?.enabled),
  login: awstats?.login ?? '',
  password: awstats?.password ?? '',
})

export const toDomainSettings = (reply: DomainSettings) => ({
  id: toInteger(reply.id),
  fqdn: reply.fqdn ?? '',
  /** The directory of the domain's site; empty where it has none. */
  sitename: reply.site_name ?? '',
  access_log: Boolean(reply.access_log),
  php_error_log: Boolean(reply.php_error_log),
  awstat: toAwstatsState(reply.awstats),
})
export type WebLogDomainSettings = ReturnType<typeof toDomainSettings>

export type WebLogType = 'access' | 'error'

export function logPathOf({ sitename, fqdn }: Pick<WebLogDomainSettings, 'sitename' | 'fqdn'>, type: WebLogType) {
  const name = startsWithWildcard(fqdn) ? fqdn.replace('*', '__wildcard__') : fqdn
  return `~/${sitename && `${sitename}/`}${name}.${type}.log`
}

export const webLogPage = (fqdn?: string) => (fqdn ? `/log/web/${encodeURIComponent(fqdn)}` : '/log/web')

export const toFtpLog = ({ id, date, basename, path, size, ready }: FtpLogFile) => ({
  id: toInteger(id),
  date: date ?? '',
  basename,
  path: path ?? '',
  size: toInteger(size),
  /** The log is complete and can be downloaded. */
  status: Boolean(ready),
})
export type FtpLog = ReturnType<typeof toFtpLog>

export interface FtpLogRequest {
  ftpLogin: string
  /** Empty for all addresses. */
  ip: string
  /** Only the day on the device's calendar counts, as with `dateTo`. */
  dateFrom: Date
  dateTo: Date
}
