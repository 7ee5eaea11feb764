import { computed } from 'vue'
import { formatDate } from '@/core/text/dates'
import { useCustomerStore } from '@/session/customer'

/** The account's MySQL data against their limit, in megabytes; absent while they fit. */
export function useMysqlOversize() {
  const customerStore = useCustomerStore()
  return computed(() => {
    const notice = customerStore.customer.getUserNotice().mysqlOversize
    if (!notice) return undefined
    const { current = 0, limit = 0, is_punished, punish_time } = notice
    return {
      currentSize: Math.floor(current),
      currentLimit: Math.floor(limit),
      isBlocked: Boolean(is_punished),
      /** From when on writing will be restricted, "dd.MM.yyyy". */
      blockDate: formatDate(punish_time, 'dd.MM.yyyy'),
      blockLimitMin: Math.floor(1.1 * limit),
      blockLimitMax: Math.floor(1.3 * limit),
    }
  })
}

export type MysqlOversize = NonNullable<ReturnType<typeof useMysqlOversize>['value']>
