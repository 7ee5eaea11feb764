/*
 * Defines PostgreSQL as a kind of cloud service: its configurations, the starting services and the
 * check of an order. Seeds and orders both describe their databases, roles and subnets as partial
 * contents, which newDatabase turns into the facts of a service. An order yields either those
 * facts or the code of the first check that fails.
 */
import type { PgRole } from '@/service-definitions/cloudDatabase.v1'
import { areValidParams, databaseConfigurations } from '../databaseOffer'
import {
  newDatabase,
  refusePgDbName,
  refusePgPassword,
  refuseRoleName,
  resizeDatabase,
  type Contents,
} from '../databases'
import { projectIds } from '../projects'
import { newService, type ServiceKind } from '../serviceKind'

const configurations = databaseConfigurations(
  'postgresql',
  [
    ['POSTGRESQL164', '16.4'],
    ['POSTGRESQL15', '15'],
    ['POSTGRESQL14', '14'],
  ],
  27.5,
)
/**
 * Follows the order of the versions above: newest is 16.4, usual 15 and oldest 14.
 */
const [newest, usual, oldest] = configurations

/**
 * Built anew at each call, so services don't share role objects.
 */
const builtInRoles = (): PgRole[] =>
  ['pg_read_all_data', 'pg_write_all_data', 'pg_monitor'].map((name) => ({ name, predefined: true }))

/**
 * The owner is added as a role too, because a database names its owner by role name.
 */
const oneDb = (name: string, owner: string, password: string): Partial<Contents> => ({
  pgDbs: [{ name, owner, size: '7864320' }],
  roles: [...builtInRoles(), { name: owner, password }],
})

/**
 * Names must agree within these contents: both owners stand among the roles, and "guest" has the
 * role "reporter" as a parent beside a built-in one.
 */
const twoOwners = (): Partial<Contents> => ({
  pgDbs: [
    { name: 'reports', owner: 'reporter', description: 'Отчёты за месяц', size: '943718400' },
    { name: 'events', owner: 'collector', size: '52428800' },
  ],
  roles: [
    ...builtInRoles(),
    { name: 'reporter', password: 'Rep0rts!2026', parent_role: ['pg_read_all_data'] },
    { name: 'collector', password: 'C0llect&keep' },
    { name: 'guest', password: 'Gu3st*reads', parent_role: ['pg_monitor', 'reporter'] },
  ],
  subnets: ['198.51.100.0/24'],
})

export default {
  key: 'postgresql',
  configurations,
  seed(world) {
    if (world.kind === 'databases')
      return [
        newService('isolated', oldest, 12, newDatabase(world, oldest, twoOwners(), { address_info: {} })),
        newService(
          'no-owners',
          newest,
          1,
          newDatabase(world, newest, { roles: builtInRoles() }, { webui_installing: true }),
        ),
      ]
    return [
      newService('analytics', newest, 45, newDatabase(world, newest, twoOwners())),
      newService('media-index', usual, 90, {
        ...newDatabase(world, usual, oneDb('media', 'indexer', 'Ind3x%media')),
        project_id: projectIds.media,
        restoring: true,
      }),
    ]
  },
  create({ postgresql_params }, configuration, world) {
    const { db_name, role_name, password, param } = postgresql_params!
    if (!areValidParams('postgresql', param)) return 'INVALID_CONFIG_PARAMS'
    // A later check runs only if those before it found nothing, so a bad database name hides a bad
    // password.
    const refused = refusePgDbName(db_name) ?? refuseRoleName(role_name) ?? refusePgPassword(password)
    return refused ?? newDatabase(world, configuration, { param, ...oneDb(db_name, role_name, password) })
  },
  reconfigured: resizeDatabase,
} satisfies ServiceKind
