import { defineService, get, post, type Empty, type Refusal } from './defineService'

/** The site profiler's web interface; at most one member is there. */
export interface ProfilerGuiStage {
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
}) {}
