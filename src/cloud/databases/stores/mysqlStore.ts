/*
 * Reads and changes the databases of a MySQL service. Each change runs inside `databases.change`,
 * and the back end's refusals get their words from the tables in `refusals`. Both creations also
 * go through `attempt` with a text of doubt, since after a lost reply a repeat could be refused as
 * a double.
 */
import { attempt } from '@/core/changes/outcome'
import { accept, ifNotFound, unlessRefused } from '@/core/errors/refusals'
import type { AccessPassword, MysqlDb, NewMysqlDb, OfAccess } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { accessRefusals, commentRefusals, mayBeThereText, mysqlDbRefusals, passwordRefusals } from '../refusals'
import { clients } from './requests'

/** The databases of one MySQL service with their accesses, by the service's id. */
export const useCloudMysqlStore = defineTopicStore('cloud-mysql', (topic) => {
  const client = clients.mysql()

  // Shared by the resource and by `peek`, which passes empty options. A reply without `db` reads
  // as an empty list.
  const read = async (options: RequestOptions, service_id: string) =>
    (await client.getDbList({ service_id }, options)).db ?? []
  const databases = topic.resource({ empty: (): MysqlDb[] => [], read })

  return {
    databases,
    /** For a service whose databases no screen shows. */
    peek: (service_id: string) => topic.unlessLeft(read({}, service_id)),
    createDb: (db: NewMysqlDb) =>
      databases.change(() =>
        attempt(() => accept(client.createDb(db), 'db', { ...mysqlDbRefusals(), ...commentRefusals() }), {
          doubt: mayBeThereText(),
        }),
      ),
    describeDb: (service_id: string, db_name: string, description: string) =>
      databases.change(() => unlessRefused(client.updateDb({ service_id, db_name, description }), commentRefusals())),
    // The catch stands inside `unlessRefused`, so a database that is already gone counts as
    // removed.
    removeDb: (service_id: string, db_name: string) =>
      databases.change(() => unlessRefused(client.removeDb({ service_id, db_name }).catch(ifNotFound(undefined)))),
    createAccess: (access: AccessPassword) =>
      databases.change(() =>
        attempt(() => accept(client.createAccess(access), 'access', accessRefusals()), { doubt: mayBeThereText() }),
      ),
    // No text of doubt is needed here: a repeat sets the same password again and makes no double.
    changeAccessPassword: (access: AccessPassword) =>
      databases.change(() => accept(client.changeAccessPassword(access), 'access', passwordRefusals())),
    removeAccess: (access: OfAccess) =>
      databases.change(() => unlessRefused(client.removeAccess(access).catch(ifNotFound(undefined)))),
  }
})
