/** What the cloud console knows of servers. Projects hold them, but neither count nor list them. */
import {
  cloudEntity,
  getVpsIdFromLiveEvent,
  readAllServers,
  type CloudProduct,
  type EntityChange,
  type EntityKind,
} from '@/cloud/console'
import { accept } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { VpsServiceHttpClient } from '@/service-definitions/vpsProtected.v1'
import { serverPath } from './serverPath'

function serverEntity(server: VpsInfo) {
  const { icon = '', icon2x = '' } = server.software?.metadata ?? {}
  return cloudEntity(server, { type: 'VPS', avatarType: 'VPS', icon, icon2x, href: serverPath(server) })
}

const client = () => createServiceClient(ManageServiceHttpClient)

async function list(filter: string, options?: RequestOptions) {
  const { vps = [] } = await client().getList({ filter, sort: 'display_rank.pin' }, options)
  return vps.map(serverEntity)
}

const changes = new Map<string, EntityChange['change']>([
  ['vps.create', 'create'],
  ['vps.info.update', 'update'],
  ['vps.remove', 'remove'],
])

const serverKind: EntityKind = {
  type: 'VPS',
  busTopic: 'vps',
  changeOf(event) {
    const [change, id] = [changes.get(event.name), getVpsIdFromLiveEvent(event)]
    return change && id ? { id, change } : undefined
  },
  listPinned: (options) => list(equals('ui_pinned', true), options),
  find: async (id, options) => (await list(equals('id', id), options))[0],
  async setPinned(id, ui_pinned, after_rank) {
    await accept(client().changePinned({ id, ui_pinned, after_rank }), 'vps')
  },
  updateRank: (vps_id, update) =>
    accept(createServiceClient(VpsServiceHttpClient).updateVpsDisplayRank({ vps_id, ...update }), 'display_rank'),
  async moveToProject(id, project_id) {
    return accept(client().bindProject({ id, project_id }), 'vps')
  },
}

export const serversProduct: CloudProduct = {
  kind: serverKind,
  // The service has no filter by project.
  hasInProject: async (projectId, options) =>
    (await readAllServers(options)).some(({ project_id }) => project_id === projectId),
  createEntry: () => ({
    title: t('Виртуальный сервер'),
    description: t('Сервер с операционной системой или готовым решением'),
    icon: 'vps-20-outlined',
    path: '/cloud/servers/create',
    order: 10,
  }),
}
