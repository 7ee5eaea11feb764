import { useService } from '@/core/services'
import type { DatabaseEngine } from '@/service-definitions/cloudDatabase.v1'
import { PendingActionQueue, PendingActionType } from '@/shell/routing/pendingActions'

const enginesByAction: Partial<Record<PendingActionType, DatabaseEngine>> = {
  [PendingActionType.CloudMysql]: 'mysql',
  [PendingActionType.CloudPostgresql]: 'postgresql',
}

/** The configuration that was chosen on the provider's site before signing in. It is handed out once. */
export function takePendingDatabase() {
  const queue = useService(PendingActionQueue)
  const action = queue.getLastItem()
  const engine = action && enginesByAction[action.type]
  if (!engine) return undefined
  queue.clear()
  const configuration = action.body?.configuration as { id?: unknown } | null | undefined
  return { engine, id: configuration?.id }
}
