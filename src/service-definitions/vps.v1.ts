import { defineService, get, type Empty } from './defineService'

/** A virtual server. */
export interface VpsInfo {
  id: string
  display_name?: string
  date_create?: string
  software?: { name?: string; metadata?: { icon?: string; icon2x?: string } }
}

export class ManageServiceHttpClient extends defineService('zorun.vps.v1.manage.ManageServiceHttpClient', {
  getList: get<Empty, { vps?: VpsInfo[] }>('/v1/vps'),
}) {}
