/*
 * Holds two resources of a PostgreSQL service: its databases together with its roles, and the
 * subnets allowed from outside. Creations and removals of databases and roles go through `change`.
 * Edits of a role or of the subnets go through `edit`, which hands over the newest data, because
 * they send whole values that would otherwise overwrite what was set elsewhere meanwhile.
 */
import type { Edit } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { accept, ifNotFound, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { NewPgDb, OfRole, PgDb, PgRole, WholeRole } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import {
  commentRefusals,
  editedRoleRefusals,
  mayBeThereText,
  newRoleRefusals,
  pgDbRefusals,
  subnetRefusals,
} from '../refusals'
import { clients } from './requests'

interface PgLists {
  dbs: PgDb[]
  roles: PgRole[]
}

/**
 * Undefined without a database, and also when no role bears the owner's name.
 */
export const ownerOf = (db: PgDb | undefined, roles: PgRole[]) => db && roles.find(({ name }) => name === db.owner)

/** The databases, roles and outside addresses of one PostgreSQL service, by the service's id. */
export const useCloudPostgresqlStore = defineTopicStore('cloud-postgresql', (topic) => {
  const client = clients.postgresql()

  async function read(options: RequestOptions, service_id: string): Promise<PgLists> {
    // Both lists are asked for at once, and if either request fails the whole read fails. So
    // databases are not shown without the roles that `ownerOf` needs.
    const [{ db = [] }, { role = [] }] = await Promise.all([
      client.getDbList({ service_id }, options),
      client.getRoleList({ service_id }, options),
    ])
    return { dbs: db, roles: role }
  }
  const lists = topic.resource({ empty: (): PgLists => ({ dbs: [], roles: [] }), read })

  // `edit` works on the newest password and parents, not on those a form was opened with, and what
  // it returns is sent to the back end.
  const editRole = (role_name: string, edit: Edit<Pick<WholeRole, 'password' | 'parent_role'>>) =>
    lists.edit(({ roles }, service_id) => {
      const newest = roles.find(({ name }) => name === role_name)
      // A role missing from the newest list ends the edit here, before an update is sent.
      if (!newest) throw new RefusalError()
      const { password = '', parent_role = [] } = newest
      const role = { service_id, role_name, ...edit({ password, parent_role }) }
      return unlessRefused(client.updateRole(role), editedRoleRefusals())
    })

  const subnets = topic.resource({
    empty: (): string[] => [],
    read: async (options, service_id: string) =>
      (await client.getRemoteAccess({ service_id }, options)).state?.subnet_address ?? [],
  })

  // `edit` must return every address that is to stay, as the request carries the full list: adding
  // 'b' to ['a'] sends ['a', 'b']. Afterwards the list shown is the one in the reply.
  const editSubnets = (edit: (newest: string[]) => string[]) =>
    subnets.edit(
      (newest, service_id) => {
        const request = client.updateRemoteAccess({ service_id, subnet_address: edit(newest) })
        const failure = t('Не удалось обновить доступ из внешней сети')
        return accept(request, 'state', subnetRefusals(failure), failure)
      },
      { show: (_, saved) => saved.subnet_address ?? [] },
    )

  return {
    lists,
    /** For a service whose lists no screen shows. */
    peek: (service_id: string) => topic.unlessLeft(read({}, service_id)),
    createDb: (db: NewPgDb) =>
      lists.change(() =>
        attempt(() => unlessRefused(client.createDb(db), { ...pgDbRefusals(), ...commentRefusals('dbName') }), {
          doubt: mayBeThereText(),
        }),
      ),
    describeDb: (service_id: string, db_name: string, description: string) =>
      lists.change(() => unlessRefused(client.updateDb({ service_id, db_name, description }), commentRefusals())),
    removeDb: (service_id: string, db_name: string) =>
      lists.change(() => unlessRefused(client.removeDb({ service_id, db_name }).catch(ifNotFound(undefined)))),
    createRole: (role: WholeRole) =>
      lists.change(() =>
        attempt(() => unlessRefused(client.createRole(role), newRoleRefusals()), { doubt: mayBeThereText() }),
      ),
    editRole,
    // The catch comes last and gives `true`, so a role that is already gone counts as removed.
    removeRole: (role: OfRole) =>
      lists.change(() => accept(client.removeRole(role), 'success').catch(ifNotFound(true))),
    subnets,
    // Doubles are not looked for here; the back end refuses them, and `subnetRefusals` has the
    // words.
    allowSubnet: (subnet: string) => editSubnets((newest) => [...newest, subnet]),
    // Strings are compared exactly, so the address must be written as it is in the list.
    removeSubnet: (subnet: string) => editSubnets((newest) => newest.filter((other) => other !== subnet)),
  }
})
