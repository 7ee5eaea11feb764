import { unlessDone } from '@/core/errors/lostReply'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { NewPgDb, OfRole, PgDb, PgRole, WholeRole } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { followOverlaps } from '@/session/overlaps'
import { defineTopicStore } from '@/session/topicStore'
import { commentRefusals, editedRoleRefusals, newRoleRefusals, pgDbRefusals, subnetRefusals } from '../refusals'
import { clients, lookUpOptions, removal } from './requests'

interface PgLists {
  dbs: PgDb[]
  roles: PgRole[]
}

export const ownerOf = (db: PgDb | undefined, roles: PgRole[]) => db && roles.find(({ name }) => name === db.owner)

const haveSameEntries = (one: string[] = [], other: string[] = []) =>
  one.length === other.length && one.every((entry) => other.includes(entry))

/** What the customer has changed of a role; all else stays as the back end has it then. */
interface RoleEdit {
  password?: string
  addedParents: string[]
  removedParents: string[]
}

/** The databases, roles and outside addresses of one PostgreSQL service, by the service's id. */
export const useCloudPostgresqlStore = defineTopicStore('cloud-postgresql', (topic) => {
  const client = clients.postgresql()

  async function read(options: RequestOptions, service_id: string): Promise<PgLists> {
    const [{ db = [] }, { role = [] }] = await Promise.all([
      client.getDbList({ service_id }, options),
      client.getRoleList({ service_id }, options),
    ])
    return { dbs: db, roles: role }
  }
  const lists = topic.resource({ empty: (): PgLists => ({ dbs: [], roles: [] }), read })

  const findDb = async (service_id: string, db_name: string) =>
    (await client.getDbList({ service_id }, lookUpOptions())).db?.find(({ name }) => name === db_name)
  const findRole = async ({ service_id, role_name }: OfRole) =>
    (await client.getRoleList({ service_id }, lookUpOptions())).role?.find(({ name }) => name === role_name)

  const unlessRoleSaved = (sent: WholeRole) =>
    unlessDone(async () => {
      const role = await findRole(sent)
      return role?.password === sent.password && haveSameEntries(role.parent_role, sent.parent_role) && {}
    })

  function createDb(db: NewPgDb) {
    const wasThere = lists.data.dbs.some(({ name }) => name === db.db_name)
    const findCreated = async () =>
      !wasThere && (await findDb(db.service_id, db.db_name))?.owner === db.owner_name && {}
    const refusals = { ...pgDbRefusals(), ...commentRefusals('dbName') }
    return lists.change(() => unlessRefused(client.createDb(db).catch(unlessDone(findCreated)), refusals))
  }

  function describeDb(service_id: string, db_name: string, description: string) {
    async function findDescribed() {
      const db = await findDb(service_id, db_name)
      return db && (db.description ?? '') === description && {}
    }
    const send = () => client.updateDb({ service_id, db_name, description }).catch(unlessDone(findDescribed))
    return lists.change(() => unlessRefused(send(), commentRefusals()))
  }

  const editRole = (role_name: string, { password, addedParents, removedParents }: RoleEdit) =>
    lists.edit(async ({ roles }, service_id) => {
      const newest = roles.find(({ name }) => name === role_name)
      if (!newest) throw new RefusalError()
      const kept = (newest.parent_role ?? []).filter((parent) => !removedParents.includes(parent))
      const parent_role = [...new Set([...kept, ...addedParents])]
      const role = { service_id, role_name, password: password ?? newest.password ?? '', parent_role }
      await unlessRefused(client.updateRole(role).catch(unlessRoleSaved(role)), editedRoleRefusals())
    })

  const removeRole = (role: OfRole) =>
    lists.change(() =>
      accept(
        removal(client.removeRole(role), () => findRole(role)),
        'success',
      ),
    )

  const subnets = topic.resource({
    empty: (): string[] => [],
    read: async (options, service_id: string) =>
      (await client.getRemoteAccess({ service_id }, options)).state?.subnet_address ?? [],
  })

  const overlaps = followOverlaps(topic, subnets)
  const editSubnets = (edit: (newest: string[]) => string[]) =>
    subnets.edit(
      async (newest, service_id) => {
        const subnet_address = edit(newest)
        overlaps.note(newest, subnet_address, service_id)
        async function findSaved() {
          const { state } = await client.getRemoteAccess({ service_id }, lookUpOptions())
          return !!state && haveSameEntries(state.subnet_address, subnet_address) && { state }
        }
        const request = client.updateRemoteAccess({ service_id, subnet_address }).catch(unlessDone(findSaved))
        const failure = t('Не удалось обновить доступ из внешней сети')
        const { subnet_address: saved = [] } = await accept(request, 'state', subnetRefusals(failure), failure)
        void overlaps.tellIfUndone(newest, service_id, saved)
        return saved
      },
      { show: (_, saved) => saved },
    )

  return {
    lists,
    /** For a service whose lists no screen shows. */
    peek: (service_id: string) => topic.unlessLeft(read({}, service_id)),
    createDb,
    describeDb,
    removeDb: (service_id: string, db_name: string) =>
      lists.change(() =>
        unlessRefused(removal(client.removeDb({ service_id, db_name }), () => findDb(service_id, db_name))),
      ),
    createRole: (role: WholeRole) =>
      lists.change(() => unlessRefused(client.createRole(role).catch(unlessRoleSaved(role)), newRoleRefusals())),
    editRole,
    removeRole,
    subnets,
    allowSubnet: (subnet: string) => editSubnets((newest) => [...newest, subnet]),
    removeSubnet: (subnet: string) => editSubnets((newest) => newest.filter((other) => other !== subnet)),
  }
})
