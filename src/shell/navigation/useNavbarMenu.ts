import { computed } from 'vue'
import { isNative } from '@/core/native/native'
import { useCustomerStore } from '@/session/customer'
import { useCustomerMenuStore } from '@/session/menu'

/** Order of the customer's menu; a section that is not listed comes last. */
const order =
  'fm ftp sites mysql cms domains domainsnew subdomains dns backup crontab mail cloudservices server partners payout promo support log info pay services document settings'.split(
    ' ',
  )
const rank = (path: string) => (order.includes(path) ? order.indexOf(path) : order.length)

const groups = {
  info: ['support', 'log', 'info'],
  billing: ['pay', 'services', 'document', 'settings'],
  partners: ['partners', 'payout', 'promo', 'support'],
}
const grouped = new Set(Object.values(groups).flat())

export interface MenuItem {
  path: string
  text: string
  hidden?: boolean
}

/** The sections that the account's menu grants, sorted and grouped for sidebars, header and main page. */
export function useNavbarMenu() {
  const customerStore = useCustomerStore()
  const menuStore = useCustomerMenuStore()

  const open = computed(() =>
    (menuStore.menuItems as MenuItem[])
      .filter(({ path, hidden }) => !hidden && !customerStore.customer.isRouteForbidden(path))
      .sort((a, b) => rank(a.path) - rank(b.path)),
  )
  const group = (paths: string[]) => computed(() => open.value.filter(({ path }) => paths.includes(path)))

  return {
    mainMenuItems: computed(() =>
      open.value.filter(({ path }) => !grouped.has(path) && !(path === 'fm' && isNative())),
    ),
    infoMenuItems: group(groups.info),
    /** First path segments of all entries, the hidden ones included. */
    menuItemsPaths: computed(() => new Set((menuStore.menuItems as MenuItem[]).map(({ path }) => path))),
    /** Opens in a window of its own. */
    isMenuItemStandalone: ({ path }: MenuItem) => path === 'fm',
  }
}
