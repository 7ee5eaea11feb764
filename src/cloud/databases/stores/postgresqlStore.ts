import type { Edit } from '@/core/changes/edits'
import { accept, ifNotFound, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { NewPgDb, OfRole, PgDb, PgRole, WholeRole } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { followOverlaps } from '@/session/overlaps'
import { defineTopicStore } from '@/session/topicStore'
import { commentRefusals, editedRoleRefusals, newRoleRefusals, pgDbRefusals, subnetRefusals } from '../refusals'
import { clients } from './requests'

interface PgLists {
  dbs: PgDb[]
  roles: PgRole[]
}

export const ownerOf = (db: PgDb | undefined, roles: PgRole[]) => db && roles.find(({ name }) => name === db.owner)

const findNamed = <Item extends PgDb | PgRole>(all: Item[], wanted: string) => all.find(({ name }) => name === wanted)

const haveSameEntries = (one: string[] = [], other: string[] = []) =>
  one.length === other.length && one.every((entry) => other.includes(entry))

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

  function findSavedRole({ roles }: PgLists, { role_name, password, parent_role }: WholeRole) {
    const role = findNamed(roles, role_name)
    return role?.password === password && haveSameEntries(role.parent_role, parent_role) && role
  }

  function createDb(db: NewPgDb) {
    const wasThere = findNamed(lists.data.dbs, db.db_name)
    return lists.change(() => accept(client.createDb(db), 'db', { ...pgDbRefusals(), ...commentRefusals('dbName') }), {
      found: ({ dbs }) => !wasThere && dbs.find(({ name, owner }) => name === db.db_name && owner === db.owner_name),
    })
  }

  const describeDb = (service_id: string, db_name: string, description: string) =>
    lists.change(() => accept(client.updateDb({ service_id, db_name, description }), 'db', commentRefusals()), {
      found: ({ dbs }) => dbs.find((db) => db.name === db_name && (db.description ?? '') === description),
    })

  const editRole = (role_name: string, edit: Edit<Pick<WholeRole, 'password' | 'parent_role'>>) =>
    lists.edit(async ({ roles }, service_id) => {
      const newest = findNamed(roles, role_name)
      if (!newest) throw new RefusalError()
      const { password = '', parent_role = [] } = newest
      const role = { service_id, role_name, ...edit({ password, parent_role }) }
      const saving = unlessRefused(client.updateRole(role), editedRoleRefusals())
      await saving.catch(lists.unlessShown((now) => findSavedRole(now, role), service_id))
    })

  const removeRole = (role: OfRole) =>
    lists.change(() => accept(client.removeRole(role), 'success').catch(ifNotFound(true)), {
      found: ({ roles }) => !findNamed(roles, role.role_name),
    })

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
        const request = client.updateRemoteAccess({ service_id, subnet_address })
        const failure = t('Не удалось обновить доступ из внешней сети')
        const saved = await accept(request, 'state', subnetRefusals(failure), failure)
          .then((state) => state.subnet_address ?? [])
          .catch(subnets.unlessShown((now) => haveSameEntries(now, subnet_address) && now, service_id))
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
      lists.change(() => unlessRefused(client.removeDb({ service_id, db_name }).catch(ifNotFound(undefined))), {
        found: ({ dbs }) => !findNamed(dbs, db_name) && {},
      }),
    createRole: (role: WholeRole) =>
      lists.change(() => accept(client.createRole(role), 'role', newRoleRefusals()), {
        found: (newest) => findSavedRole(newest, role),
      }),
    editRole,
    removeRole,
    subnets,
    allowSubnet: (subnet: string) => editSubnets((newest) => [...newest, subnet]),
    removeSubnet: (subnet: string) => editSubnets((newest) => newest.filter((other) => other !== subnet)),
  }
})
