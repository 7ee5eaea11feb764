/*
 * Builds the actions offered for a database service: the entry for its web tool and, on
 * PostgreSQL, one that opens the connection guide. Adminer and the guide share a lookup that reads
 * databases and roles through the store's `peek`. The service comes in as a getter, so the
 * computed list follows a change of service.
 */
import { computed } from 'vue'
import { outcomeOf } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import { useRunning } from '@/uikit/actions/useRunning'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import { showNotification } from '@/uikit/feedback/notifications'
import { useWebTool } from '../actions/useWebTool'
import { ConnectionGuide } from '../guide/lazyGuide'
import { isPostgresqlService } from '../model/service'
import { useCloudMysqlStore } from '../stores/mysqlStore'
import { ownerOf, useCloudPostgresqlStore } from '../stores/postgresqlStore'
import { openDatabaseAdminTool, openPhpMyAdmin, phpMyAdminSignIn } from '../webTools'

/** The web tool on a service's page and, for PostgreSQL, the connection guide. */
export function useEngineTools(service: () => Service, dialog: Dialog) {
  /** Of several databases the customer chooses one in the tool itself, also when the list can't be loaded. */
  async function findOnlyMysqlDb() {
    try {
      const dbs = await useCloudMysqlStore().peek(service().id)
      return dbs.length === 1 ? dbs[0] : undefined
    } catch (error) {
      // Only the 'left' outcome is passed on. After any other failure the result is undefined, and
      // phpMyAdmin still opens, just without a sign-in.
      if (outcomeOf(error) === 'left') throw error
    }
  }

  async function findFirstPgDb() {
    const { dbs, roles } = await useCloudPostgresqlStore().peek(service().id)
    // `ownerOf` passes an undefined `dbs[0]` on, so a service without databases and an owner
    // missing from the roles both end in the notice below.
    const role = ownerOf(dbs[0], roles)
    if (role) return { db: dbs[0], role }
    showNotification({ type: 'info', message: t('Сначала создайте базу данных и её владельца') })
  }

  const toolOf = useWebTool({
    phpMyAdmin: (url) => openPhpMyAdmin(url, async () => phpMyAdminSignIn(await findOnlyMysqlDb())),
    Adminer: (url) => openDatabaseAdminTool(url, findFirstPgDb),
  })

  const { isRunning, run } = useRunning()
  async function openGuide() {
    const found = await run(findFirstPgDb)
    // `isOpen` is checked after the lookup, so a dialog opened meanwhile is left alone.
    if (found && !dialog.isOpen) dialog.open(ConnectionGuide, { db: found.db, user: found.role, service: service() })
  }

  return computed(() => [
    toolOf(service()),
    isPostgresqlService(service())
      ? { title: t('Как подключиться'), icon: 'key-16-outlined', isRunning: isRunning.value, run: openGuide }
      : undefined,
  ])
}
