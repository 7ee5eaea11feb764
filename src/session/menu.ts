import { firstValueFrom } from 'rxjs'
import { computed } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { AppError, isAbortError } from '@/core/errors/errors'
import { isFeatureEnabled } from '@/core/features'
import { AjaxJClient } from '@/core/transport/panelClient'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { useCustomerStore } from './customer'
import { defineTopicStore } from './topicStore'

export interface MenuItem {
  /** The section's first path segment. */
  path: string
  /** A Russian text, to be translated where it is shown. */
  text: string
  hidden?: boolean
}

const key = 'menu'
const storage = 'customerMenu'

/** The sections that the back end grants to the account. */
export const useCustomerMenuStore = defineTopicStore('customerMenu', (topic) => {
  const panel = new AjaxJClient()
  const { customer } = useCustomerStore()
  topic.onReset(() => removeStorageItem(key, storage))

  async function askForMenu() {
    const request = panel.request<MenuItem[]>('/main?ajaxj&method=ajaxj_get_menu', undefined, {
      share: true,
      reads: true,
    })
    const items = (await firstValueFrom(request)) ?? []
    // Stored, a damaged one would keep the panel empty for an hour, and an absent one every section closed.
    if (!Array.isArray(items) || !items.every((item) => item && typeof item === 'object')) throw new AppError()
    if (items.length) setStorageItem(key, items, storage, { tags: [StorageTag.CUSTOMER] })
    return items
  }
  /**
   * The first page asks anew: the customer may have moved to another plan since the last one. A reply that is too late for it
   * counts from the next page on, an empty one not at all.
   */
  async function readMenu(): Promise<MenuItem[]> {
    const stored = await getStorageItem<MenuItem[]>(key, storage)
    if (!stored) return askForMenu()
    const asked = menu.isLoaded ? undefined : await ifSoon(askForMenu())
    return asked?.length ? asked : stored
  }
  const menu = topic.resource({ empty: (): MenuItem[] => [], read: readMenu })
  const loadMenu = () =>
    menu.load().catch((error: unknown) => {
      // The guard that waits for it goes on: it finds out by itself that the customer has left.
      if (!isAbortError(error)) throw error
    })

  const menuItems = computed(() =>
    menu.data
      .filter(({ path }) => isFeatureEnabled(path, customer.isDev()))
      .map((item) => ({
        ...item,
        text: item.text === 'Домены' ? 'Домены и поддомены' : item.text,
        hidden: item.path === 'feedback' || item.hidden,
      })),
  )
  const availableRoutes = computed(() => {
    const paths = new Set(menuItems.value.map(({ path }) => path))
    return paths.has('vps') ? paths.add('cloud') : paths
  })

  return {
    menuItems,
    availableRoutes,
    loadMenu,
    canAccess: ({ path }: { path: string }) => availableRoutes.value.has(path.split('/')[1] ?? ''),
  }
})
