import { defineService, names, post, type Refusal } from './defineService'

export const UTM_SOURCE = names('UNKNOWN', 'YANDEX', 'VK')

interface TrackResponse {
  error?: Refusal<'INTERNAL_ERROR'>
}

export class TrackServiceHttpClient extends defineService('zorun.adTrackPublic.v1.track.TrackServiceHttpClient', {
  registerVisit: post<{ utm_source?: keyof typeof UTM_SOURCE; url?: string }, TrackResponse>(
    '/v1/public/ad-track/visit',
  ),
  registerGoogleTrack: post<{ client_id?: string }, TrackResponse>('/v1/public/ad-track/initialize-analytics'),
}) {}
