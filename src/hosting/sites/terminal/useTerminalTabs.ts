import { computed, ref, shallowRef } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { createServiceClient } from '@/core/transport/clients'
import { appConstants } from '@/core/constants'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { readCookie } from '@/core/storage/cookies'
import { t } from '@/core/text/i18n'
import { getStorageItem, setStorageItem } from '@/core/storage/storage'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { settings } from '@/config'

export interface TerminalTab {
  /** "hosting", or "vps-" and the server's id. */
  id: string
  title: string
  /** The picture of what runs on the server. */
  img: string
  server?: { vps: VpsInfo; token: string }
}
interface TerminalTabState {
  openedTabIds: string[]
  selectedTabId: string
}

const hostingId = 'hosting'
const createdAt = ({ date_create }: VpsInfo) => Date.parse(date_create ?? '') || 0

const serverTab = (vps: VpsInfo, token: string): TerminalTab => ({
  id: `vps-${vps.id}`,
  title: vps.display_name ?? '',
  img: vps.software?.metadata?.icon2x ?? '',
  server: { vps, token },
})

/** The shell of the account and the consoles of its servers: which there are, which are open, which is in front. */
export function useTerminalTabs() {
  const { customer } = useCustomerStore()
  const prefix = `TerminalComponent-${customer.getId()}`

  const tabs = shallowRef<TerminalTab[]>([])
  const openedIds = ref<string[]>([])
  const selectedId = ref('')
  const isPickerShown = ref(false)

  const byId = (id: string) => tabs.value.find((tab) => tab.id === id || tab.id === `vps-${id}`)
  const opened = computed(() => openedIds.value.flatMap((id) => byId(id) ?? []))
  const hasServers = computed(() => tabs.value.some(({ server }) => server))

  const currentState = (): TerminalTabState => ({ openedTabIds: openedIds.value, selectedTabId: selectedId.value })
  const remember = () => setStorageItem('state', currentState(), prefix)

  /** False if there is no such tab. */
  function select(id: string) {
    const tab = byId(id)
    if (!tab) return false
    // New tabs go to the end: a frame that is moved in the page loads anew.
    if (!openedIds.value.includes(tab.id)) openedIds.value = [...openedIds.value, tab.id]
    selectedId.value = tab.id
    isPickerShown.value = false
    remember()
    return true
  }

  function close(id: string) {
    const index = openedIds.value.indexOf(id)
    if (selectedId.value === id) selectedId.value = openedIds.value[index + 1] ?? openedIds.value[index - 1] ?? ''
    openedIds.value = openedIds.value.filter((other) => other !== id)
    if (!openedIds.value.length) isPickerShown.value = true
    remember()
  }

  const servers = useResource({
    waits: true,
    empty: (): VpsInfo[] => [],
    async read(options) {
      if (!settings.vncUrl) return []
      const { vps = [] } = await createServiceClient(ManageServiceHttpClient).getList({}, options)
      return [...vps].sort((a, b) => createdAt(b) - createdAt(a))
    },
  })

  async function build(loading: Promise<unknown>, requestedId?: string) {
    const [token, stored] = await Promise.all([
      readCookie(appConstants.JWT_COOKIE_KEY),
      getStorageItem<TerminalTabState>('state', prefix),
      loading,
    ])
    if (servers.isLoading) return // the window has been closed, and what it remembers must stay
    const hosting = { id: hostingId, title: t('Виртуальный хостинг'), img: '' }
    tabs.value = [
      ...(customer.isHostingTerminalAvailable() ? [hosting] : []),
      ...servers.data.map((vps) => serverTab(vps, token)),
    ]
    // Running sessions stay: what is stored lapses after an hour, and another browser tab may have opened others since.
    const { openedTabIds, selectedTabId } = openedIds.value.length ? currentState() : (stored ?? currentState())
    const known = openedTabIds.filter((id) => byId(id))
    openedIds.value = known
    selectedId.value = known.find((id) => id === selectedTabId) ?? known[0] ?? ''
    if (requestedId ? select(requestedId) : known.length) return
    if (requestedId) selectedId.value = '' // no other console may get what is typed for this one
    else select(hostingId)
    isPickerShown.value = true
  }

  return {
    tabs,
    opened,
    selectedId,
    isLoading: computed(() => servers.isFetching),
    hasFailed: computed(() => servers.hasFailed),
    isPickerShown,
    hasServers,
    select,
    close,
    /** Without its servers there is still the shell of the account. */
    open: (requestedId?: string) => build(servers.load().catch(GlobalErrorHandler.handleIfThrowable), requestedId),
    /** Servers have come or gone. Where that can't be told, those that are known stay, and their consoles run on. */
    rebuild: () => build(servers.refresh()),
  }
}
