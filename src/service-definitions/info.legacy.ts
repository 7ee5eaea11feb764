import { defineService, panel, type Empty } from './defineService'

/** Pairs of a time ("yyyy-MM-dd HH:mm:ss", always Moscow time) and a value. */
export type LoadSeries = [time: string, value: number][]

export class InfoServiceHttpClient extends defineService('legacy.InfoServiceHttpClient', {
  getCpLast24: panel<Empty, LoadSeries>('info', 'get_cp_last24'),
}) {}
