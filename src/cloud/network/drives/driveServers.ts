import { computed, inject, provide, type InjectionKey } from 'vue'
import type { Service } from '@/service-definitions/cloud.v1'
import type { VpsInfo } from '@/service-definitions/vps.v1'

type FindServer = (id: string) => VpsInfo | undefined
const key: InjectionKey<FindServer> = Symbol('drive servers')

/** A drive knows its server's id alone. The page that lists drives has the servers, and its rows and dialogs the name. */
export const provideDriveServers = (find: FindServer) => provide(key, find)

export function useDriveServer(drive: () => Service) {
  const find = inject(key, () => undefined)
  return computed(() => find(drive().network_drive?.mounted_resource?.service_id ?? ''))
}
