/** The logs of the hosting account: those of the web server for each domain, and those of the FTP server on order. */
import { confidential, defineService, del, get, post, put, type Empty, type Refusal } from './defineService'

type Integer = number | string

export interface SubdomainEntry {
  id?: Integer
  /** A wildcard begins with "*". */
  fqdn?: string
  /** A site answers for it. */
  linked?: boolean
  site_path?: string
}

export interface DomainEntry extends SubdomainEntry {
  subdomain?: SubdomainEntry[]
}

/** Login and password protect the pages of the statistics. */
export interface Awstats {
  enabled?: boolean
  login?: string
  password?: string
}

export interface DomainSettings {
  id?: Integer
  fqdn?: string
  site_name?: string
  access_log?: boolean
  php_error_log?: boolean
  /** Absent where it was never installed. */
  awstats?: Awstats
}

type OfDomain = { domain_id: string }
type Switch = OfDomain & { enabled: boolean }
type Switched = { success?: { enabled?: boolean }; error?: Refusal<'_' | 'SITE_REQUIRED'> }
type Installed<Code extends string = never> = { awstats?: Awstats; error?: Refusal<'_' | 'SITE_REQUIRED' | Code> }

export class WebLogServiceHttpClient extends defineService('zorun.siteProtected.v1.webLog.WebLogServiceHttpClient', {
  getDomains: get<Empty, { domain?: DomainEntry[] }>('/v1/site-protected/web-log/domain'),
  getDomainSettings: get<OfDomain, DomainSettings>('/v1/site-protected/web-log/domain/{domain_id}', confidential),
  setAccessLogStatus: put<Switch, Switched>('/v1/site-protected/web-log/domain/{domain_id}/access/status'),
  setPhpErrorLogStatus: put<Switch, Switched>('/v1/site-protected/web-log/domain/{domain_id}/php-error/status'),
  createAwstats: post<OfDomain & { login: string; password: string }, Installed<'INVALID_LOGIN' | 'INVALID_PASSWORD'>>(
    '/v1/site-protected/web-log/domain/{domain_id}/awstats',
  ),
  updateAwstats: put<OfDomain, Installed>('/v1/site-protected/web-log/domain/{domain_id}/awstats'),
  deleteAwstats: del<OfDomain, unknown>('/v1/site-protected/web-log/domain/{domain_id}/awstats'),
}) {}

export interface FtpLogFile {
  id?: Integer
  date?: string
  basename?: string
  path?: string
  /** In bytes. */
  size?: Integer
  /** It has been written and can be downloaded. */
  ready?: boolean
}

/** Days read "2026-03-10"; an empty `ip` stands for all addresses. */
type CreateLogRequest = Record<'login' | 'ip' | 'date_from' | 'date_to', string>
type CreateLogCode = '_' | 'INVALID_LOGIN' | 'INVALID_IP' | 'INVALID_DATE' | 'INVALID_DATE_RANGE'

export class FtpLogServiceHttpClient extends defineService('zorun.siteProtected.v1.ftpLog.FtpLogServiceHttpClient', {
  getAccounts: get<Empty, { ftp_account?: { login?: string; path?: string }[] }>('/v1/site-protected/ftp-log/account'),
  getLogs: get<Empty, { ftp_log?: FtpLogFile[] }>('/v1/site-protected/ftp-log'),
  createLog: post<CreateLogRequest, { success?: object; error?: Refusal<CreateLogCode> }>('/v1/site-protected/ftp-log'),
  /** Answers 404 for a log that is gone already. */
  deleteLog: del<{ log_id: string }, unknown>('/v1/site-protected/ftp-log/{log_id}'),
}) {}
