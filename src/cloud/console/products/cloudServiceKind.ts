/** Databases, storages, CDN resources and drives share one back end, which the console asks itself. */
import { accept } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient, type Service, type ServiceType } from '@/service-definitions/cloud.v1'
import { ServiceServiceHttpClient } from '@/service-definitions/cloudProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import type { EntityType } from '@/service-definitions/uploadProtected.v1'
import type { EntityKind } from './cloudProduct'
import { changesByEvent } from './liveEvents'
import { cloudEntity } from './records'

type Look = { icon: string; avatarType?: EntityType; pages?: string }

function lookOf(type: ServiceType): Look {
  const database = (icon: string): Look => ({ icon, avatarType: 'CLOUD_DB', pages: '/cloud/databases' })
  if (type.startsWith('MYSQL')) return database('/assets/logos/logo_mysql2x.png')
  if (type.startsWith('POSTGRESQL')) return database('/assets/logos/icon_postgre2x.png')
  if (type === 'S_3') return { icon: '/assets/img/cloud/s3/s3-logo.png', avatarType: 'S3', pages: '/cloud/s3' }
  if (type === 'CDN')
    return { icon: '/assets/img/cloud/cdn/cdn-service-icon.png', avatarType: 'CDN', pages: '/cloud/cdn/list' }
  return { icon: '' }
}

export function serviceEntity(service: Service) {
  const { icon, avatarType, pages } = lookOf(service.type)
  const href = pages ? `${pages}/${encodeURIComponent(service.slug)}` : ''
  return cloudEntity(service, { type: 'CLOUD', avatarType, icon, href })
}

const client = () => createServiceClient(CloudServiceHttpClient)

async function list(filter: string, options?: RequestOptions) {
  const { service = [] } = await client().getList({ filter, sort: 'display_rank.pin' }, options)
  return service.map(serviceEntity)
}

export const cloudServiceKind: EntityKind = {
  type: 'CLOUD',
  busTopic: 'cloud.service',
  changeOf: changesByEvent('cloud.service', 'service_id'),
  listPinned: (options) => list(equals('ui_pinned', true), options),
  find: async (id, options) => (await list(equals('id', id), options))[0],
  async setPinned(service_id, ui_pinned, after_rank) {
    await accept(client().changePinned({ service_id, ui_pinned, after_rank }), 'service')
  },
  updateRank: (service_id, update) =>
    accept(
      createServiceClient(ServiceServiceHttpClient).updateServiceDisplayRank({ service_id, ...update }),
      'display_rank',
    ),
  async moveToProject(service_id, project_id) {
    return accept(client().bindProject({ service_id, project_id }), 'service')
  },
}
