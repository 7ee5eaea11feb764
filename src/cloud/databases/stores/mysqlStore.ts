import { accept, ifNotFound, unlessRefused } from '@/core/errors/refusals'
import type { AccessPassword, MysqlDb, NewMysqlDb, OfAccess } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { accessRefusals, commentRefusals, mysqlDbRefusals, passwordRefusals } from '../refusals'
import { clients } from './requests'

/** The databases of one MySQL service with their accesses, by the service's id. */
export const useCloudMysqlStore = defineTopicStore('cloud-mysql', (topic) => {
  const client = clients.mysql()

  const read = async (options: RequestOptions, service_id: string) =>
    (await client.getDbList({ service_id }, options)).db ?? []
  const databases = topic.resource({ empty: (): MysqlDb[] => [], read })

  const findDb = (dbs: MysqlDb[], db_name: string) => dbs.find(({ name }) => name === db_name)
  const findAccess = (dbs: MysqlDb[], { db_name, host }: OfAccess) =>
    findDb(dbs, db_name)?.access?.find((access) => access.host === host)
  const findSaved = (sent: AccessPassword) => (dbs: MysqlDb[]) => {
    const access = findAccess(dbs, sent)
    return access?.password === sent.password && access
  }

  return {
    databases,
    /** For a service whose databases no screen shows. */
    peek: (service_id: string) => topic.unlessLeft(read({}, service_id)),
    createDb: (db: NewMysqlDb) =>
      databases.change(() => accept(client.createDb(db), 'db', { ...mysqlDbRefusals(), ...commentRefusals() }), {
        // Only the password tells it from a namesake that was there before.
        found: (dbs) =>
          dbs.find(
            ({ name, access }) => name === db.db_name && access?.some(({ password }) => password === db.password),
          ),
      }),
    describeDb: (service_id: string, db_name: string, description: string) =>
      databases.change(() => accept(client.updateDb({ service_id, db_name, description }), 'db', commentRefusals()), {
        found: (dbs) => dbs.find((db) => db.name === db_name && (db.description ?? '') === description),
      }),
    removeDb: (service_id: string, db_name: string) =>
      databases.change(() => unlessRefused(client.removeDb({ service_id, db_name }).catch(ifNotFound(undefined))), {
        found: (dbs) => !findDb(dbs, db_name) && {},
      }),
    createAccess: (access: AccessPassword) =>
      databases.change(() => accept(client.createAccess(access), 'access', accessRefusals()), {
        found: findSaved(access),
      }),
    changeAccessPassword: (access: AccessPassword) =>
      databases.change(() => accept(client.changeAccessPassword(access), 'access', passwordRefusals()), {
        found: findSaved(access),
      }),
    removeAccess: (access: OfAccess) =>
      databases.change(() => unlessRefused(client.removeAccess(access).catch(ifNotFound(undefined))), {
        found: (dbs) => !findAccess(dbs, access) && {},
      }),
  }
})
