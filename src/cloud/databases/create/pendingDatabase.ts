import { useService } from '@/core/services'
import type { DatabaseEngine } from '@/service-definitions/cloudDatabase.v1'
import { PendingActionQueue, PendingActionType } from '@/shell/routing/pendingActions'

/** The configuration that was chosen on the provider's site before signing in. It is handed out once. */
export function takePendingDatabase() {
  const { CloudMysql, CloudPostgresql } = PendingActionType
  const action = useService(PendingActionQueue).take(CloudMysql, CloudPostgresql)
  if (!action) return undefined
  const engine: DatabaseEngine = action.type === CloudMysql ? 'mysql' : 'postgresql'
  const configuration = action.body?.configuration as { id?: unknown } | null | undefined
  return { engine, id: configuration?.id }
}
