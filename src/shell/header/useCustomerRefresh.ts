import { useEventListener } from '@vueuse/core'
import { onMounted, shallowRef, watch } from 'vue'
import { useService } from '@/core/services'
import { setStorageItem } from '@/core/storage/storage'
import { generateUuid } from '@/core/uuid'
import type { RequestOptions } from '@/service-definitions/request'
import { AccountsService } from '@/session/accounts'
import { useCustomerStore } from '@/session/customer'
import { useCustomerMenuStore } from '@/session/menu'
import { usePolling } from '@/session/usePolling'
import { openDoor, type BlockedSessionSummary } from '../sections/doors'

const interval = 5 * 60 * 1000
/** Other tabs hear of a refresh by a change of this key; only a new value is a change. */
const marker = { prefix: 'header', key: 'customer-refresh' }
/** How far back the header looks for blocked PHP sessions, in days. */
export const blockedSessionDays = 3

/** Keeps what the header shows up to date, in all tabs together. `reloadAvatar` belongs to the same round. */
export function useCustomerRefresh(reloadAvatar: () => Promise<unknown>) {
  const customerStore = useCustomerStore()
  const menuStore = useCustomerMenuStore()
  const accounts = useService(AccountsService)

  /** Absent until it has loaded. */
  const blockedSessions = shallowRef<BlockedSessionSummary[]>()
  let isFirstRound = true

  const loadBlockedSessions = async () => (await openDoor('sites')).getPhpSessionBlockShortInfoItems(blockedSessionDays)

  async function round({ signal }: RequestOptions) {
    const isFirst = isFirstRound
    isFirstRound = false
    if (!isFirst) await customerStore.clearCache()
    const ignore = () => undefined
    // The customer record alone tells whether there are other accounts, so they wait for nothing else.
    async function loadAccounts() {
      await customerStore.loadCustomer()
      if (!signal?.aborted && customerStore.customer.isLoginMasterAccount())
        await Promise.all([accounts.getBillingAccounts().catch(ignore), accounts.getMultiAccounts().catch(ignore)])
    }
    const [summary] = await Promise.all([
      loadBlockedSessions().catch(() => []),
      loadAccounts(),
      menuStore.loadMenu(),
      reloadAvatar(),
      openDoor('partner')
        .then((partner) => partner.loadPartnerInfo())
        .catch(ignore),
    ])
    return summary
  }
  const polling = usePolling({ ask: round, apply: (summary) => (blockedSessions.value = summary), interval })

  const tellOthers = () => setStorageItem(marker.key, generateUuid(), marker.prefix)
  function refresh() {
    isFirstRound = true
    blockedSessions.value = undefined
    void polling.start()
  }

  onMounted(tellOthers)
  useEventListener('storage', ({ key, newValue }) => {
    if (key === `${marker.prefix}_${marker.key}` && newValue) refresh()
  })
  watch(
    () => customerStore.customer.getId(),
    (id) => {
      if (id <= 0) return
      tellOthers()
      refresh()
    },
  )
  return { blockedSessions }
}
