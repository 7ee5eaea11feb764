/** Reading the record of a database service. Nothing here fails on one that lacks its engine's part. */
import { isManageable } from '@/cloud/console'
import type { Service } from '@/service-definitions/cloud.v1'
import type { DatabaseEngine, DatabaseEngineInfo } from '@/service-definitions/cloudDatabase.v1'
import { engineKeyOf, enginePartOf, engines, toNumber, toResources, versions } from './engines'

/** How many an account may have. */
export const CLOUD_DATABASE_LIMIT = 5

/** A new one may have no part of its engine yet. */
const isOf = (engine: DatabaseEngine) => (service: Service) =>
  engines[engine].keys.some((key) => key in service || service.type === key.toUpperCase())
export const isMysqlService = isOf('mysql')
export const isPostgresqlService = isOf('postgresql')
export const isDatabaseService = (service: Service) => isMysqlService(service) || isPostgresqlService(service)
export const engineOf = (service: Service): DatabaseEngine => (isMysqlService(service) ? 'mysql' : 'postgresql')

/** "MySQL 8.4". */
export function engineNameOf(service: Service) {
  const key = engineKeyOf(service)
  return [engines[engineOf(service)].name, key && versions[key]].filter(Boolean).join(' ')
}

const infoOf = (service: Service) => enginePartOf<DatabaseEngineInfo>(service)

export const getDatabaseServiceResources = (service: Service) => toResources(infoOf(service).configuration)
/** Megabytes. */
export const getDatabaseServiceDiskUsed = (service: Service) =>
  Math.round(toNumber(infoOf(service).disk_used) / 2 ** 20)
export const getDatabaseServiceHost = (service: Service) => infoOf(service).host ?? ''
export const getDatabaseServicePort = (service: Service) => infoOf(service).port ?? 0
export const getDatabaseServicePublicIp = (service: Service) => infoOf(service).address_info?.public?.[0]?.ip ?? ''
export const getDatabaseServicePrivateIp = (service: Service) => infoOf(service).address_info?.private?.[0]?.ip ?? ''
export const getDatabaseServicePmaUrl = (service: Service) => infoOf(service).pma_url ?? ''
export const isDatabaseServicePmaInstalling = (service: Service) => !!infoOf(service).pma_installing
export const getDatabaseServiceWebuiUrl = (service: Service) => infoOf(service).webui_url ?? ''
export const isDatabaseServiceWebuiInstalling = (service: Service) => !!infoOf(service).webui_installing
export const getDatabaseServiceMonitorableResource = (service: Service) => service.monitorable_resources?.[0] ?? ''
export const getDatabaseServiceLogo = (service: Service) => engines[engineOf(service)].logo

export const databaseManageIsAvailable = isManageable
/** Its settings can be changed while it is switched off, too. */
export const databaseSettingsIsAvailable = (service: Service) =>
  isManageable(service.status === 'STOPPED' ? { ...service, status: 'RUNNING' } : service)

export const databaseListPath = '/cloud/databases'
export const databasePath = ({ slug }: Service) => `${databaseListPath}/${encodeURIComponent(slug)}`
