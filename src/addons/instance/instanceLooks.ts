import { t } from '@/core/text/i18n'
import type { InstanceKind } from '@/service-definitions/microserviceProtected.v1'

interface InstanceLooks {
  name: string
  disableGoal: string
  /** The memory chart ends at the limit, in place of a line there. */
  endsAtLimit?: boolean
  maxTimeTicks?: number
}

/** How the pages of the four services differ. */
export const instanceLooks: Record<InstanceKind, InstanceLooks> = {
  redis: { name: 'Redis', disableGoal: 'modal-button-redis-off-confirm' },
  memcached: { name: 'Memcached', disableGoal: 'button-memcached-off-confirm', maxTimeTicks: 6 },
  tarantool: { name: 'Tarantool', disableGoal: 'button-tarantool-off-confirm', endsAtLimit: true },
  sphinx: { name: 'Sphinx', disableGoal: 'button-sphinx-off-confirm' },
}

/** A change of the plan restarts the service too. */
export const restartWarning = () =>
  t(
    'На время перезагрузки сервис будет недоступен. Данные, которые хранятся только в оперативной памяти, будут потеряны.',
  )
