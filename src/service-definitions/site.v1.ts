/*
 * Declares two sets of HTTP calls as classes built from `defineService`: an entry pairs a method
 * name with a request type, a reply type and a path, and has no body of its own. A name in braces
 * in a path is also a field of the request, as `domain_id` is in `enableProfiler`. Refusals are
 * typed as part of the reply, in an `error` that stands beside an optional result, so a caller has
 * to look at both. Switching the profiler on and off shares one path and differs in the verb;
 * freezing and unfreezing a site work the same way.
 */
import { defineService, del, get, post, repeatable, type Empty, type Refusal } from './defineService'
import type { Site } from './siteProtected.v1'

/** Collects statistics on what a domain's PHP scripts do. */
export interface Profiler {
  /**
   * The calls below take this id as text, so convert before comparing or sending it: `42 === '42'`
   * is false.
   */
  domain_id?: number | string
  /** Only visits from this address are measured. */
  allowed_ip?: string
  created_at?: string
}
/** The site profiler's web interface; at most one member is there. */
export interface ProfilerGuiStage {
  /**
   * Carries no data; that the member is there is the whole message.
   */
  installing?: Empty
  not_installed?: { first_installation?: boolean }
  error?: Empty
  completed?: { login?: string; password?: string }
}

export class ProfilerServiceHttpClient extends defineService('zorun.site.v1.profiler.ProfilerServiceHttpClient', {
  /** Holds a password, so it is kept nowhere. */
  getGuiStage: get<Empty, ProfilerGuiStage>('/v1/site/profiler/gui', { defaults: { clientCacheable: false } }),
  reinstallGui: post<
    Empty,
    { success?: boolean; error?: Refusal<'OUT_OF_QUOTA' | 'ORDER_PROCESSING' | 'GUI_NOT_INSTALLED'> }
  >('/v1/site/profiler/gui'),
  getProfilerList: get<Empty, { profiler?: Profiler[] }>('/v1/site/profiler/list'),
  enableProfiler: post<
    { domain_id: string },
    {
      profiler?: Profiler
      error?: Refusal<
        | 'DOMAIN_NOT_LINKED'
        | 'OUT_OF_QUOTA'
        | 'OUT_OF_SITE'
        | 'PLAN_NOT_SUPPORTED'
        | 'INVALID_DOMAIN'
        | 'INVALID_PHP_VERSION'
      >
    }
  >('/v1/site/profiler/domain/{domain_id}', repeatable),
  disableProfiler: del<{ domain_id: string }, { success?: boolean; error?: Refusal<'DOMAIN_NOT_LINKED'> }>(
    '/v1/site/profiler/domain/{domain_id}',
  ),
}) {}

/**
 * `Site.id` is a number in `siteProtected.v1`, so it has to become text for these calls: 15 is
 * sent as "15".
 */
type Numbered = { id: string }
type SiteReply<Code extends string> = { site?: Site; error?: Refusal<Code> }

/** The older service for sites. The panel uses that of `siteProtected.v1`. */
export class SiteServiceHttpClient extends defineService('zorun.site.v1.site.SiteServiceHttpClient', {
  getList: get<Empty, { site?: Site[] }>('/v1/site'),
  getSite: get<Numbered, { site?: Site }>('/v1/site/{id}'),
  createSite: post<{ name: string }, SiteReply<'INVALID_NAME' | 'SITE_ALREADY_EXISTS' | 'OUT_OF_SITE_LIMIT'>>(
    '/v1/site',
  ),
  deleteSite: del<Numbered, object>('/v1/site/{id}'),
  linkDomain: post<Numbered & { domain_id: string }, SiteReply<'DOMAIN_NOT_EXISTS'>>('/v1/site/{id}/linker'),
  unlinkDomain: post<Numbered & { domain_id: string }, SiteReply<'DOMAIN_NOT_EXISTS'>>('/v1/site/{id}/unlinker'),
  freezeSite: post<Numbered, object>('/v1/site/{id}/freezer'),
  unfreezeSite: del<Numbered, object>('/v1/site/{id}/freezer'),
}) {}
