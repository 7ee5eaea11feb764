/*
 * Answers both tracking calls with an empty object and keeps nothing.
 */
import { TrackServiceHttpClient } from '@/service-definitions/adTrack.v1'
import { implementOpen } from '../server/implement'

export default implementOpen(TrackServiceHttpClient, { registerVisit: () => ({}), registerGoogleTrack: () => ({}) })
