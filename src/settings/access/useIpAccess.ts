import { computed, ref, watch } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { ifRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { useRunning } from '@/uikit/actions/useRunning'
import { showNotification } from '@/uikit/feedback/notifications'
import { useSettingsAccessStore, type IpListEntry } from './accessStore'
import { tellIpAdded } from './messages'
import { useOwnAddress } from './useOwnAddress'

type IpMode = 'block' | 'allow'

/** Which list is in force, which one the customer has chosen, and which one the table shows. */
export function useIpAccess() {
  const store = useSettingsAccessStore()
  const ownAddress = useOwnAddress()
  const { isRunning: isSwitching, run } = useRunning()
  /** The first allowed address switches the mode: no other choice is taken while one is on its way. */
  const isAdding = ref(false)
  const isBusy = computed(() => isSwitching.value || isAdding.value)

  const mode = computed<IpMode | undefined>(() => {
    if (!store.policy.isLoaded) return undefined
    return store.isAllowListMode ? 'allow' : 'block'
  })
  /** Chosen and not in force: on its way, or an allow list that waits for its first address. */
  const wanted = ref<IpMode>()
  const choice = computed(() => wanted.value ?? mode.value)
  const filter = ref<string | undefined>(mode.value ?? 'all')

  /** The first answer may differ from what an earlier visit has left in the store: that is no change by the customer. */
  let hasLoaded = false
  watch(
    mode,
    (now, before) => {
      wanted.value = undefined
      if (hasLoaded && now && before) showNotification({ type: 'success', message: t('Режим изменен') })
    },
    { flush: 'sync' },
  )

  // The first address has come another way (a lost reply, the sign-in journal): that does not switch the mode.
  watch(
    () => !isBusy.value && wanted.value === 'allow' && store.ipList.some(({ isBlack }) => !isBlack),
    (waitsInVain) => waitsInVain && (wanted.value = undefined),
  )

  function showModeInForce() {
    wanted.value = undefined
    filter.value = mode.value ?? 'all'
  }

  async function load() {
    await store.loadAccessPolicy()
    hasLoaded = true
    if (!wanted.value) showModeInForce()
  }

  /** Brings the allow list into force, unless that would keep the customer out and he thinks better of it. */
  async function allowOnly(allowed: IpListEntry[]) {
    const { answer, own } = await ownAddress.mayAllowOnly(allowed)
    if (answer === 'add') await store.addAllowedIp(own).catch(ifRefused('IP_ALREADY_IN_ALLOWED_LIST'))
    if (answer) await store.setAllowListMode()
    else showModeInForce()
  }

  async function switchTo(next: IpMode) {
    if (filter.value !== 'all') filter.value = next
    wanted.value = next === mode.value ? undefined : next
    if (!wanted.value) return
    try {
      if (next === 'block') return await store.setBlockListMode()
      const allowed = await store.loadAllowedIpList()
      if (allowed.length) await allowOnly(allowed) // an empty one would lock everybody out
    } catch (error) {
      showModeInForce()
      throw error
    }
  }

  async function addAndReload(ip: string, list: IpMode) {
    if (list === 'block' && !(await ownAddress.mayBlock(ip))) return false
    await (list === 'block' ? store.addBlockedIp(ip) : store.addAllowedIp(ip))
    tellIpAdded(ip, list === 'block')
    // The address is stored by now: a failure to switch the mode is told by itself.
    try {
      const allowed = list === 'allow' ? await store.loadAllowedIpList() : []
      if (allowed.length === 1) await allowOnly(allowed)
      await store.loadAccessPolicy()
    } catch (error) {
      GlobalErrorHandler.handleError(error)
    }
    showModeInForce()
    return true
  }

  /** False if the customer has answered the warning with "no". */
  function add(ip: string, list: IpMode) {
    isAdding.value = true
    return addAndReload(ip, list).finally(() => (isAdding.value = false))
  }

  return {
    mode,
    choice,
    filter,
    isBusy,
    isSwitching,
    load,
    add,
    showModeInForce,
    ownAddressDialog: ownAddress.dialog,
    choose: (next: IpMode | null) => next && !isAdding.value && run(() => switchTo(next)),
  }
}
