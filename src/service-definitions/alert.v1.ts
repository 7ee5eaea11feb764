import { defineService, get, type Empty } from './defineService'

/** A notice of the support: a fault that many customers see, works that are planned. */
export interface Alert {
  type?: 'INFO' | 'SUCCESS' | 'WARNING' | 'DANGER'
  /** Markdown. */
  message: string
}

export class AlertServiceHttpClient extends defineService('zorun.alert.v1.alert.AlertServiceHttpClient', {
  getList: get<Empty, { alert?: Alert[] }>('/v1/alert'),
}) {}
