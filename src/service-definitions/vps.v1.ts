import { defineService, get } from './defineService'
import type { ListRequest, VpsInfo } from './vpsRecords'

export * from './vpsRecords'

export class ManageServiceHttpClient extends defineService('zorun.vps.v1.manage.ManageServiceHttpClient', {
  getList: get<ListRequest, { vps?: VpsInfo[]; total_count?: number }>('/v1/vps/manage/list'),
}) {}
