import { defineService, get, post, type Empty } from './defineService'

/** `state` means something to the back end only: the panel hands it on as it came. */
export class AbServiceHttpClient extends defineService('zorun.ab.v1.ab.AbServiceHttpClient', {
  getScheme: get<Empty, { scheme?: unknown }>('/v1/ab/scheme'),
  getState: get<Empty, { state?: unknown }>('/v1/ab/state'),
  saveState: post<{ state: unknown }, { state?: unknown }>('/v1/ab/state'),
}) {}
