import { computed, watch } from 'vue'
import type { Service } from '@/service-definitions/cloud.v1'
import type { MysqlAccess } from '@/service-definitions/cloudDatabase.v1'
import { byCharacters } from '../model/order'
import { isMysqlService } from '../model/service'
import { useCloudMysqlStore } from '../stores/mysqlStore'
import { ownerOf, useCloudPostgresqlStore } from '../stores/postgresqlStore'
import { localHost } from '../webTools'

interface Connection {
  database: string
  username: string
  /** MySQL has a password for each host, PostgreSQL one for all. phpMyAdmin's own is left out. */
  accesses: MysqlAccess[]
}

/** Who can connect to each database of a service, by the databases' names. */
export function useConnections(service: () => Service) {
  const { databases } = useCloudMysqlStore()
  const { lists } = useCloudPostgresqlStore()
  const isMysql = isMysqlService(service())
  const resource = isMysql ? databases : lists

  const load = () => resource.load(service().id)
  // A service that has just been made or restored holds other databases than before.
  watch([() => service().status, () => service().restoring], load, { immediate: true })

  const mysqlConnections = () =>
    databases.data.map(({ name, access }) => ({
      database: name,
      username: name,
      accesses: byCharacters(
        (access ?? []).filter(({ host }) => host !== localHost),
        ({ host }) => host,
      ),
    }))
  const postgresqlConnections = () =>
    lists.data.dbs.map((db) => {
      const owner = ownerOf(db, lists.data.roles)
      return { database: db.name, username: owner?.name ?? '', accesses: [{ password: owner?.password }] }
    })
  const connections = computed(() =>
    byCharacters<Connection>(isMysql ? mysqlConnections() : postgresqlConnections(), ({ database }) => database),
  )

  return { resource, load, connections }
}
