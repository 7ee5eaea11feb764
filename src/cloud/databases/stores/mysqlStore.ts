import { unlessDone } from '@/core/errors/lostReply'
import { accept, unlessRefused } from '@/core/errors/refusals'
import type { AccessPassword, MysqlDb, NewMysqlDb, OfAccess } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { accessRefusals, commentRefusals, mysqlDbRefusals, passwordRefusals } from '../refusals'
import { clients, lookUpOptions, removal } from './requests'

type Refusable = { error?: { code: string } }

/** The databases of one MySQL service with their accesses, by the service's id. */
export const useCloudMysqlStore = defineTopicStore('cloud-mysql', (topic) => {
  const client = clients.mysql()

  const read = async (options: RequestOptions, service_id: string) =>
    (await client.getDbList({ service_id }, options)).db ?? []
  const databases = topic.resource({ empty: (): MysqlDb[] => [], read })

  const findDb = async (service_id: string, db_name: string) =>
    (await read(lookUpOptions(), service_id)).find(({ name }) => name === db_name)
  const findAccess = async ({ service_id, db_name, host }: OfAccess) =>
    (await findDb(service_id, db_name))?.access?.find((access) => access.host === host)

  /** Only the password tells it from a namesake that was there before. */
  async function findCreatedDb({ service_id, db_name, password }: NewMysqlDb) {
    const db = await findDb(service_id, db_name)
    return db?.access?.some((access) => access.password === password) && db
  }
  async function findSavedAccess(sent: AccessPassword) {
    const access = await findAccess(sent)
    return access?.password === sent.password && access
  }

  async function findDescribedDb(service_id: string, db_name: string, description: string) {
    const db = await findDb(service_id, db_name)
    return db && (db.description ?? '') === description && db
  }

  const remove = (send: () => Promise<Refusable>, isThere: () => Promise<unknown>) =>
    databases.change(() => unlessRefused(removal(send(), isThere)))

  return {
    databases,
    /** For a service whose databases no screen shows. */
    peek: (service_id: string) => topic.unlessLeft(read({}, service_id)),
    createDb: (db: NewMysqlDb) =>
      databases.change(() =>
        accept(client.createDb(db), 'db', { ...mysqlDbRefusals(), ...commentRefusals() }).catch(
          unlessDone(() => findCreatedDb(db)),
        ),
      ),
    describeDb: (service_id: string, db_name: string, description: string) =>
      databases.change(() =>
        accept(client.updateDb({ service_id, db_name, description }), 'db', commentRefusals()).catch(
          unlessDone(() => findDescribedDb(service_id, db_name, description)),
        ),
      ),
    removeDb: (service_id: string, db_name: string) =>
      remove(
        () => client.removeDb({ service_id, db_name }),
        () => findDb(service_id, db_name),
      ),
    createAccess: (access: AccessPassword) =>
      databases.change(() =>
        accept(client.createAccess(access), 'access', accessRefusals()).catch(
          unlessDone(() => findSavedAccess(access)),
        ),
      ),
    changeAccessPassword: (access: AccessPassword) =>
      databases.change(() =>
        accept(client.changeAccessPassword(access), 'access', passwordRefusals()).catch(
          unlessDone(() => findSavedAccess(access)),
        ),
      ),
    removeAccess: (access: OfAccess) =>
      remove(
        () => client.removeAccess(access),
        () => findAccess(access),
      ),
  }
})
