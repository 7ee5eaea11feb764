import { firstValueFrom } from 'rxjs'
import { markRaw, ref } from 'vue'
import { clearApiCache, requestDefaults } from '@/core/transport/apiConfig'
import { createServiceClient } from '@/core/transport/clients'
import { ifSoon } from '@/core/async/ifSoon'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept } from '@/core/errors/refusals'
import { useService } from '@/core/services'
import { t } from '@/core/text/i18n'
import { MainService } from '@/core/transport/mainService'
import { AjaxJClient } from '@/core/transport/panelClient'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import type { StreamOptions } from '@/core/transport/streams'
import { ports } from '@/core/ports'
import { clearingCount } from '@/core/transport/responseCache'
import { linkDrafts } from '@/core/storage/drafts'
import { clearStorage, removeStorageItemsByTags, StorageTag } from '@/core/storage/storage'
import { useTabStore } from '@/core/storage/tabs'
import { FreeDaysServiceHttpClient, LoggingServiceHttpClient } from '@/service-definitions/customer.v1'
import {
  InfoServiceHttpClient,
  NoticeServiceHttpClient,
  NotificationServiceHttpClient,
  type Balance,
} from '@/service-definitions/customerProtected.v1'
import { CustomerServiceHttpClient } from '@/service-definitions/main.legacy'
import { showNotification } from '@/uikit/feedback/notifications'
import { useAuthStore } from './auth'
import { createCustomerModel, type ReceivedCustomer } from './customerModel'
import { usePushNotificationsStore } from './push'
import { defineTopicStore } from './topicStore'

interface Force {
  /** Asks the back end itself instead of the caches. */
  force?: boolean
}
interface PanelSwitch {
  login: string
  password?: string
  code?: string
  /** Where to land; by default in the section that is open now. */
  url?: string
}

const recordCacheKey = CustomerServiceHttpClient.getCustomerCacheKey
const balanceCacheKey = InfoServiceHttpClient.getBalanceCacheKey
const balanceLifetimes = { memoryCacheTtl: 60_000, storageCacheTtl: 60_000 }

/** Empty while it is unknown: nobody may take that for 0 ₽. */
interface CustomerBalance {
  effectiveBalance?: number
  realBalance?: number
  promisedPayment?: number
}

const amount = (value: unknown) => Number(value) || 0
const toBalance = (reply: Balance) => ({
  effectiveBalance: amount(reply.effective_balance),
  realBalance: amount(reply.balance),
  promisedPayment: amount(reply.promised_payment),
})

/** The older panel may write amounts as text: as such, "8" sites are more than "25", and "0" free domains count as one. */
function withNumbers(record: ReceivedCustomer): ReceivedCustomer {
  const { id, freeDays, payDays, dailyRate, plan, usage, bonusDomains, promisedPay, cloudLimits } = record
  const amounts = { id, freeDays, payDays, dailyRate, plan, usage, bonusDomains, promisedPay, cloudLimits }
  const toNumber = (_: string, value: unknown) =>
    typeof value === 'string' && value.trim() && Number.isFinite(Number(value)) ? Number(value) : value
  const numbers = JSON.parse(JSON.stringify(amounts), toNumber) as typeof amounts
  return { ...record, ...numbers, plan: plan && { ...numbers.plan, name: plan.name } }
}

/** Older answers never replace newer ones; `drop` turns away all that are still on their way. */
function inOrder() {
  let begun = 0
  let applied = 0
  return {
    begin() {
      const own = ++begun
      return (apply: () => void) => {
        if (own < applied) return
        applied = own
        apply()
      }
    },
    drop: () => void (applied = ++begun),
  }
}

/** What the panel knows about the signed-in account. */
export const useCustomerStore = defineTopicStore('customer', (topic) => {
  const auth = useAuthStore()
  const push = usePushNotificationsStore()
  const panel = new AjaxJClient()
  const info = createServiceClient(InfoServiceHttpClient)
  const callPanel = <Reply>(method: string, parameters?: object, options?: StreamOptions) =>
    firstValueFrom(panel.request<Reply>(`/main?ajaxj&method=ajaxj_${method}`, parameters, options))

  const record = topic.state<ReceivedCustomer | undefined>(() => undefined)
  const customer = markRaw(createCustomerModel(record))
  const balance = topic.state((): CustomerBalance => ({}))
  const isAvatarUploaded = topic.state(() => false)
  const avatarUrl = topic.state(() => '')
  /** The `key` of the displayed page: a new value builds it anew after a switch of accounts. */
  const switchKey = ref<number | string>('')
  const switchUserPanelLoading = ref(false)
  const toggleSshLoading = ref(false)

  async function readRecord(force: boolean) {
    const startedAt = Date.now()
    const { onResponse } = await requestDefaults(true)
    const reply = await createServiceClient(CustomerServiceHttpClient).getCustomer(undefined, {
      backgroundInvalidateCache: false,
      disableCache: force,
      async onResponse(answer) {
        await onResponse?.(answer)
        ports.reportDuration('cp:core(get-customer)', Date.now() - startedAt)
      },
    })
    // The balance has a service of its own, which knows it better.
    const { balance: _, blockedBalance: __, ...received } = reply
    // The provider's own people must not agree in the customer's place: he would never be asked.
    if (await auth.isStaffLogin())
      received.userNotice = { ...received.userNotice, needAcceptEula: false, needToAcceptOffer: false }
    return withNumbers(received)
  }

  const readBalance = async (force: boolean) =>
    toBalance(
      await info.getBalance(undefined, {
        backgroundInvalidateCache: false,
        disableCache: force,
        share: !force,
        clientCacheable: balanceLifetimes,
      }),
    )

  /**
   * The load that others may join, until the account changes. Money also arrives without this page's doing, so a forced
   * load joins only a forced one whose requests have not left yet.
   */
  let current: { clearings: number; isFreshest: boolean; done: Promise<void> } | undefined

  const records = inOrder()
  const balances = inOrder()

  /** The balance fails alone: no page is closed to somebody whose balance is unknown. */
  async function readAll(force: boolean) {
    const applyRecord = records.begin()
    const recordRead = readRecord(force).then((received) => applyRecord(() => (record.value = received)))
    await Promise.all([recordRead, ifSoon(loadBalance({ force }))])
  }

  function loadCustomer({ force = false }: Force = {}) {
    if (current?.clearings === clearingCount() && (current.isFreshest || !force)) return current.done
    const load = { clearings: clearingCount(), isFreshest: force, done: readAll(force) }
    current = load
    queueMicrotask(() => (load.isFreshest = false))
    const forget = () => void (current === load && (current = undefined))
    load.done.then(forget, forget)
    return load.done
  }

  async function loadBalance({ force = false }: Force = {}) {
    const apply = balances.begin()
    try {
      const newBalance = await readBalance(force)
      apply(() => (balance.value = newBalance))
    } catch (error) {
      apply(() => (balance.value = {}))
      throw error
    }
  }

  async function dropCached(...keys: string[]) {
    await removeStorageItemsByTags([StorageTag.CUSTOMER])
    await clearApiCache({ extraCacheKey: keys })
    current = undefined
  }
  const clearCache = () => dropCached(recordCacheKey, balanceCacheKey)

  async function reloadCustomer(silent = false) {
    try {
      await clearCache()
      await loadCustomer()
    } catch (error) {
      if (!silent) throw error
    }
  }

  topic.onReset(() => {
    records.drop()
    balances.drop()
    current = undefined
    void clearApiCache({ extraCacheKey: [recordCacheKey, balanceCacheKey] })
  })

  /** Shows what the customer has just changed; a record that was asked for before knows nothing of it. */
  function noteChange(change: Partial<ReceivedCustomer>) {
    if (!record.value) return
    records.drop()
    current = undefined
    Object.assign(record.value, change)
  }

  async function toggleSsh(enabled?: boolean) {
    if (toggleSshLoading.value) return
    toggleSshLoading.value = true
    const wish = enabled === undefined ? undefined : { status: enabled ? 1 : 0 }
    async function send() {
      const request = callPanel<{ status?: number | string }>('toggle_ssh_request', wish, { retry: Boolean(wish) })
      const status = String(await accept(request, 'status'))
      if (!['0', '1'].includes(status)) throw new AppError()
      noteChange({ isSshEnabled: status === '1' })
      return true
    }
    const isSwitched = () => loadCustomer({ force: true }).then(() => customer.isSshEnabled() === enabled)
    try {
      await attempt(send, { done: isSwitched })
      const isEnabled = customer.isSshEnabled()
      void clearApiCache({ extraCacheKey: recordCacheKey })
      showNotification({ type: 'success', message: isEnabled ? t('SSH-доступ включен') : t('SSH-доступ выключен') })
    } finally {
      toggleSshLoading.value = false
    }
  }

  /** Stores the customer's answer to a notice; the back end then leaves it out of the record. */
  async function ignoreNotice(key: string, ignored = true, { reload = false } = {}) {
    await createServiceClient(NoticeServiceHttpClient).setNoticeIgnoreStatus({ notice_key: key, ignored })
    await dropCached(recordCacheKey)
    if (reload) await loadCustomer().catch(() => {})
  }

  /** Dialogs and guards see the answer at once. */
  async function answerNotice(key: string) {
    await ignoreNotice(key)
    const { [key]: _, ...others } = customer.getUserNotice()
    noteChange({ userNotice: others })
  }

  async function setNotifySettings({ mode, sound }: { mode: 'ask' | 'disabled'; sound: boolean }) {
    const service = createServiceClient(NotificationServiceHttpClient)
    const wanted = { mode: mode === 'ask' ? 'ASK' : 'DISABLED', sound } as const
    const saved = await accept(service.setBrowserSettings(wanted), 'success')
    await dropCached(recordCacheKey)
    noteChange({
      browserNotifySetting: { mode: saved.mode === 'ASK' ? 'ask' : 'disabled', sound: saved.sound ?? false },
    })
  }

  /** What has changed the account is done, even if the new record does not arrive. */
  async function reloadAfterChange() {
    await clearCache()
    await loadCustomer().catch(() => {})
  }

  async function clearFreeDays() {
    await createServiceClient(FreeDaysServiceHttpClient).clear()
    await reloadAfterChange()
  }

  async function requestPromisedPay(sum: number) {
    const before = balance.value.promisedPayment ?? 0
    const isGranted = async () => (await readBalance(true)).promisedPayment > before
    await attempt(() => callPanel<unknown>('request_promised_pay', { sum_pay: sum }), {
      done: isGranted,
    })
    await reloadAfterChange()
  }

  /** The whole panel moves to another account. A refusal comes before anything has changed. */
  async function switchUserPanel({ login, password, code, url }: PanelSwitch) {
    switchUserPanelLoading.value = true
    try {
      await push.unsetToken().catch(() => {})
      const token = await auth.switchUser(login, password, code)
      await clearStorage()
      await useService(MainService).refreshSession() // or the next load of the panel would empty the storage again
      await auth.setToken(token)
      const accounts = { from: customer.getLogin(), to: login }
      linkDrafts(accounts)
      useTabStore().syncEvent({ name: 'switched', data: accounts }) // first: on the switch itself they load anew
      auth.notifyAboutSwitch()
      // The session is the new account's by now. If its record doesn't load, a new page asks again: this one shows the old
      // account.
      const isLoaded = await loadCustomer({ force: true }).then(
        () => true,
        () => false,
      )
      if (!isLoaded) return location.replace('/')
      const section = (url ?? location.pathname).replace(/^\//, '').split(/[/?#]/)[0]!
      const target = customer.isRouteForbidden(section) ? '/' : `/${section}?time=${Date.now()}`
      await ports.navigate(target).catch(() => {})
      if (section !== 'multiaccounts') switchKey.value = Date.now()
    } finally {
      switchUserPanelLoading.value = false
      void push.setToken().catch(() => {}) // for whichever account is signed in now
    }
  }

  return {
    customer,
    /** As the back end sent it, for the conditions of banners; screens ask `customer`. */
    record,
    balance,
    switchKey,
    switchUserPanelLoading,
    toggleSshLoading,
    isAvatarUploaded,
    avatarUrl,
    loadCustomer,
    loadBalance,
    reloadCustomer,
    clearCache,
    /** Has the older panel rebuild what it keeps about the account. */
    regenerateCache: () => callPanel<void>('_regenerate_cache'),
    toggleSsh,
    noteChange,
    ignoreNotice,
    acceptEula: () => answerNotice('needAcceptEula'),
    acceptOffer: () => answerNotice('needToAcceptOffer'),
    hidePhpShopInfoAlert: () => answerNotice('registerPromocode'),
    setNotifySettings,
    clearFreeDays,
    logVisit: () => createServiceClient(LoggingServiceHttpClient).logVisit({}, noInvalidateOptions()),
    requestPromisedPay,
    verifyPhone: () => callPanel<void>('verify_phone'),
    switchUserPanel,
  }
})
