import { onMounted, onUnmounted, shallowRef, watch } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { latest } from '@/core/async/latest'
import { useService } from '@/core/services'
import { setStorageItem } from '@/core/storage/storage'
import { generateUuid } from '@/core/uuid'
import { AccountsService } from '@/session/accounts'
import { useCustomerStore } from '@/session/customer'
import { useCustomerMenuStore } from '@/session/menu'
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
  const rounds = latest()
  let timer: ReturnType<typeof setTimeout> | undefined

  const loadBlockedSessions = async () =>
    (await openDoor('sites'))?.getPhpSessionBlockShortInfoItems(blockedSessionDays) ?? []

  async function round(isNewest: () => boolean, isFirst: boolean) {
    if (!isFirst) await customerStore.clearCache()
    const ignore = () => undefined
    const [summary] = await Promise.all([
      loadBlockedSessions().catch(() => []),
      customerStore.loadCustomer(),
      menuStore.loadMenu(),
      reloadAvatar(),
      openDoor('partner')
        .then((partner) => partner?.loadPartnerInfo())
        .catch(ignore),
    ])
    if (!isNewest()) return
    if (customerStore.customer.isLoginMasterAccount())
      await Promise.all([accounts.getBillingAccounts().catch(ignore), accounts.getMultiAccounts().catch(ignore)])
    if (isNewest()) blockedSessions.value = summary
  }

  async function run(isNewest: () => boolean, isFirst = true) {
    // The next round comes, and a page that needs the data says so itself; only an ended session is told here too.
    await round(isNewest, isFirst).catch((error) => {
      if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
    })
    if (isNewest()) timer = setTimeout(() => void run(isNewest, false), interval)
  }

  function refresh({ tellOthers = true } = {}) {
    if (tellOthers) setStorageItem(marker.key, generateUuid(), marker.prefix)
    clearTimeout(timer)
    blockedSessions.value = undefined
    void run(rounds.begin())
  }

  const hear = ({ key, newValue }: StorageEvent) => {
    if (key === `${marker.prefix}_${marker.key}` && newValue) refresh({ tellOthers: false })
  }
  onMounted(() => {
    window.addEventListener('storage', hear)
    refresh()
  })
  watch(
    () => customerStore.customer.getId(),
    (id) => id > 0 && refresh(),
  )
  onUnmounted(() => {
    window.removeEventListener('storage', hear)
    rounds.drop()
    clearTimeout(timer)
  })
  return { blockedSessions }
}
