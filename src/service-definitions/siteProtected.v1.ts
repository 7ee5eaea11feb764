import type { SslStatus } from './domains.legacy'
import { defineService, del, get, names, post, put, type Empty, type Refusal } from './defineService'

export interface SiteDomain {
  id: number
  fqdn?: string
  /** "8.3"; empty for a domain without PHP. */
  php_version?: string
  ssl_status?: SslStatus
  /** The web server's template in force; some of them restrict the domain. */
  nginx_template?: string
  /** PHP keeps the sessions of this domain in Redis. */
  redis_session?: boolean
}
export interface Site {
  id: number
  /** The site's directory. */
  name?: string
  doc_root?: string
  domains?: SiteDomain[]
}
export interface UnlinkedDomain {
  id: number
  fqdn?: string
}
export interface DomainHttpInfo {
  domain?: { fqdn?: string }
  force_https?: boolean
  /** "2" when HTTP/2 is on. */
  http_version?: string
  http2_server_support?: boolean
  has_ssl?: boolean
}
export interface PhpDirectiveValue {
  name?: string
  value?: string
}
export interface DomainPhpSettings {
  php_version?: string
  cgi_enabled?: boolean
  redis_session?: boolean
  /** The account has a Redis service for sessions. */
  redis_service?: boolean
  user_php_directive?: PhpDirectiveValue[]
}
/** An entry of the catalogue. */
export interface PhpDirective {
  name?: string
  type_value?: 'boolean' | 'integer' | 'string'
  /** Below the language's root in the PHP manual. */
  documentation_url?: string
  /** PHP versions; empty: from the start, never. */
  available_since?: string
  removed_in?: string
}

/** The domains that a site's visitors come by. */
export class DomainServiceHttpClient extends defineService('zorun.siteProtected.v1.domain.DomainServiceHttpClient', {
  getUnlinkedList: get<Empty, { unlinked_domain?: UnlinkedDomain[] }>('/v1/site-protected/domain/unlinked'),
  getHttpInfo: get<{ domain_id: string }, DomainHttpInfo>('/v1/site-protected/domain/{domain_id}/http-info'),
  getPhpSettings: get<{ domain_id: string }, DomainPhpSettings>('/v1/site-protected/domain/{domain_id}/php-settings'),
  updatePhpSettings: put<
    { domain_id: string; php_version: string; cgi_enabled: boolean; user_php_directive: PhpDirectiveValue[] },
    object
  >('/v1/site-protected/domain/{domain_id}/php-settings'),
  setRedisSessionStatus: put<
    { domain_id: string; redis_status: boolean },
    { success?: boolean; error?: Refusal<'MONEY_NOT_ENOUGH'> }
  >('/v1/site-protected/domain/{domain_id}/redis-session/status'),
  /** The sessions of all sites. */
  setGlobalRedisSessionStatus: put<
    { redis_status: boolean },
    { success?: boolean; error?: Refusal<'MONEY_NOT_ENOUGH'> }
  >('/v1/site-protected/domain/redis-session/status'),
  /** The panel switches it by `forceHttps` of the older domains section, which also takes the new state. */
  setForceHttpsStatus: put<
    { domain_id: string },
    { success?: boolean; error?: Refusal<'ACCOUNT_MOVING' | 'SSL_CERTIFICATE_REQUIRED'> }
  >('/v1/site-protected/domain/{domain_id}/force-https/status'),
  setHttp2Status: put<{ domain_id: string; mode: keyof typeof Http2Mode }, { http_version?: string }>(
    '/v1/site-protected/domain/{domain_id}/http2/status',
  ),
}) {}
export const Http2Mode = names('MODE_UNSPECIFIED', 'ALLOW', 'DISALLOW', 'AUTO')

/** Dedicated addresses: which domains answer at them, which sites send from them. */
export class NetworkServiceHttpClient extends defineService('zorun.siteProtected.v1.network.NetworkServiceHttpClient', {
  /** How many addresses are still free of charge, and what another one costs a year, in roubles. */
  getReservationInfo: get<Empty, { free?: number | string; price?: number | string }>(
    '/v1/site-protected/network/reservation-info',
  ),
  updateDomainIp: put<
    { ip: string; domain_id: string[] },
    { success?: boolean; error?: Refusal<'DOMAIN_NOT_ALLOWED'> }
  >('/v1/site-protected/network/ip/{ip}/domain'),
  updateOutgoingIpSites: put<{ ip: string; site_id: string[] }, object>(
    '/v1/site-protected/network/outgoing-ip/{ip}/site',
  ),
  /** The whole account sends from this address. */
  updateGlobalOutgoingIp: put<{ ip: string }, object>('/v1/site-protected/network/outgoing-ip/{ip}/global'),
  deleteGlobalOutgoingIp: del<Empty, object>('/v1/site-protected/network/outgoing-ip/global'),
}) {}

/** A dedicated server that is attached to the hosting account. */
export interface ServerInfo {
  name?: string
  cpu?: { model?: string; cores?: number | string; frequency?: number | string }
  /** `memory_total` in MiB. */
  hardware?: { memory_total?: number | string }
  /** The slots; an empty one has the type "[empty]". */
  memory?: { type?: string }[]
  motherboard?: { vendor?: string; model?: string }
  network?: { name?: string; ip?: string }[]
  /** By the program's name. */
  software_version?: Record<string, string>
  /** `size` in bytes. */
  storage?: { model?: string; size?: number | string }[]
  create_date?: string
}
/** A chart that the back end has drawn. */
export interface ServerStatisticChart {
  type?: string
  period?: string
  subtype?: string
  /** Its path on the panel's own host, without the leading "/". */
  image?: string
}

export class ServerServiceHttpClient extends defineService('zorun.siteProtected.v1.server.ServerServiceHttpClient', {
  getServers: get<Empty, { server?: ServerInfo[] }>('/v1/site-protected/server'),
  getStatistic: get<{ server_name: string }, { chart?: ServerStatisticChart[] }>(
    '/v1/site-protected/server/{server_name}/statistic',
  ),
  getInfo: get<{ server_name: string }, { server?: ServerInfo }>('/v1/site-protected/server/{server_name}/info'),
}) {}

/** The statistics pages still read the same figures from the older panel. */
export class LoadServiceHttpClient extends defineService('zorun.siteProtected.v1.load.LoadServiceHttpClient', {
  getOverview: get<Empty, object>('/v1/site-protected/load/overview'),
  getSites: get<Empty, object>('/v1/site-protected/load/site'),
  getSite: get<{ site_id: number | string }, object>('/v1/site-protected/load/site/{site_id}'),
  getHourly: get<Empty, object>('/v1/site-protected/load/hourly'),
  getLastDay: get<Empty, object>('/v1/site-protected/load/last-day'),
}) {}

export class PhpServiceHttpClient extends defineService('zorun.siteProtected.v1.php.PhpServiceHttpClient', {
  getDirectiveList: get<Empty, { php_directive?: PhpDirective[] }>('/v1/site-protected/php/directive'),
}) {}

export class SiteServiceHttpClient extends defineService('zorun.siteProtected.v1.site.SiteServiceHttpClient', {
  getSiteList: get<Empty, { site?: Site[] }>('/v1/site-protected/site'),
  /** Directories of the account that could become sites. */
  getSuggestedDirectories: get<Empty, { directory?: { name?: string }[] }>(
    '/v1/site-protected/site/suggested-directories',
  ),
  /** FTP accounts whose home directory lies in the site. */
  getSiteFtpList: get<{ site_id: string }, { ftp?: { ftp_account?: string; path?: string }[] }>(
    '/v1/site-protected/site/{site_id}/ftp',
  ),
  createSite: post<
    { sitename: string },
    {
      site?: Site
      error?: Refusal<'SITE_ALREADY_EXIST' | 'SITE_LIMIT_EXCEEDED' | 'SITENAME_INVALID' | 'SITENAME_REQUIRED'>
    }
  >('/v1/site-protected/site'),
  deleteSite: del<{ site_id: string; delete_ftp: boolean }, { success?: boolean; error?: Refusal<'SITE_NOT_FOUND'> }>(
    '/v1/site-protected/site/{site_id}',
  ),
  linkDomain: post<
    { site_id: string; domain_id: string },
    { site?: Site; error?: Refusal<'DOMAIN_NOT_FOUND' | 'SITE_NOT_FOUND' | 'DOMAIN_LINK_NOT_AVAILABLE'> }
  >('/v1/site-protected/site/{site_id}/domain/{domain_id}/link'),
  unlinkDomain: del<
    { site_id: string; domain_id: string },
    { site?: Site; error?: Refusal<'DOMAIN_NOT_FOUND' | 'SITE_NOT_FOUND' | 'DOMAIN_NOT_LINKED_TO_ANY_SITE'> }
  >('/v1/site-protected/site/{site_id}/domain/{domain_id}/link'),
}) {}

/** The panel opens its terminal through the older panel's `init_term`. */
export class TerminalServiceHttpClient extends defineService(
  'zorun.siteProtected.v1.terminal.TerminalServiceHttpClient',
  {
    setSshStatus: put<object, { error?: Refusal<'UNAVAILABLE_FREE_HOSTING' | 'SHELL_NOT_ALLOWED'> }>(
      '/v1/site-protected/terminal/ssh/status',
    ),
    createSession: post<
      object,
      { error?: Refusal<'UNAVAILABLE_FREE_HOSTING' | 'SHELL_DISABLED' | 'TERMINAL_UNAVAILABLE'> }
    >('/v1/site-protected/terminal/session'),
  },
) {}

export interface BlockedSessionSummary {
  domain?: string
  /** How long the site did not answer because of locked PHP sessions. */
  seconds?: number
  times?: number
}
export interface BlockedSessionRecord {
  date?: string
  file?: string
  line?: number
  seconds?: number
  uri?: string
}

export class PhpSessionServiceHttpClient extends defineService(
  'zorun.siteProtected.v1.phpSession.PhpSessionServiceHttpClient',
  {
    getBlockedPhpSessionSummary: get<{ days: number }, { summary?: BlockedSessionSummary[] }>(
      '/v1/site-protected/php-session/blocked-session/summary',
    ),
    getBlockedPhpSessionDetails: get<{ days: number; domain: string }, { record?: BlockedSessionRecord[] }>(
      '/v1/site-protected/php-session/blocked-session/details',
    ),
    /** The report goes to the customer's e-mail. */
    sendBlockedPhpSessionSiteReport: post<{ domain: string; days: number }, object>(
      '/v1/site-protected/php-session/blocked-session/site-report',
    ),
    /** The same for all sites. */
    sendBlockedPhpSessionReport: post<{ days: number }, object>(
      '/v1/site-protected/php-session/blocked-session/report',
    ),
  },
) {}
