import { defineService, get, post } from './defineService'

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
  },
) {}
