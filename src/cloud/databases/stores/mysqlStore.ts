import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import type { AccessPassword, MysqlDb, NewMysqlDb, OfAccess } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { accessRefusals, commentRefusals, mysqlDbRefusals, passwordRefusals } from '../refusals'
import { clients, ifGoneAlready } from './requests'

type Refusable = { error?: { code: string } }

/** The databases of one MySQL service with their accesses, by the service's id. */
export const useCloudMysqlStore = defineTopicStore('cloud-mysql', (topic) => {
  const client = clients.mysql()

  const read = async (options: RequestOptions, service_id: string) =>
    (await client.getDbList({ service_id }, options)).db ?? []
  const databases = topic.resource({ empty: (): MysqlDb[] => [], read })

  /** Gives the field of the reply that success brings. */
  const change = <Reply extends Refusable, Field extends keyof Reply>(
    send: () => Promise<Reply>,
    field: Field,
    refusals: RefusalTable<string>,
  ) =>
    databases.change(async () => {
      const { [field]: result, error } = await send()
      if (!result) throw new RefusalError(error, refusals)
      return result
    })

  const remove = (send: () => Promise<Refusable>) =>
    databases.change(async () => {
      const { error } = await send().catch(ifGoneAlready)
      if (error) throw new RefusalError(error)
    })

  return {
    databases,
    /** For a service whose databases no screen shows. */
    peek: (service_id: string) => topic.unlessLeft(read({}, service_id)),
    createDb: (db: NewMysqlDb) =>
      change(() => client.createDb(db), 'db', { ...mysqlDbRefusals(), ...commentRefusals() }),
    describeDb: (service_id: string, db_name: string, description: string) =>
      change(() => client.updateDb({ service_id, db_name, description }), 'db', commentRefusals()),
    removeDb: (service_id: string, db_name: string) => remove(() => client.removeDb({ service_id, db_name })),
    createAccess: (access: AccessPassword) => change(() => client.createAccess(access), 'access', accessRefusals()),
    changeAccessPassword: (access: AccessPassword) =>
      change(() => client.changeAccessPassword(access), 'access', passwordRefusals()),
    removeAccess: (access: OfAccess) => remove(() => client.removeAccess(access)),
  }
})
