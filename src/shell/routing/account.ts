import { promiseTimeout } from '@vueuse/core'
import type { NavigationGuardReturn } from 'vue-router'
import { ifSoon } from '@/core/async/ifSoon'
import { useAppStore } from '@/session/appStore'
import { useCustomerStore } from '@/session/customer'
import { useCustomerMenuStore } from '@/session/menu'
import { usePushNotificationsStore } from '@/session/push'
import { useBannerStore } from '../banners/store'
import { useBannerActions } from '../banners/useBannerActions'
import { findRedirect, type Target } from './access'

/** The first signed-in page asks for a fresh record, the later ones take the cached one. */
let isRecordFresh = false

/**
 * How long an account's first page waits for what it can do without, the interface settings and its banners: one that comes
 * later pushes the page down under the customer's hand. The later pages don't wait.
 */
const servicePatience = 1500
let admittedId = 0
/** How long a later page waits for the account's reload, which may be slow or fail: what is known lets the customer go on. */
const reloadPatience = 1000

/** The list of banners needs no customer. Those that he has closed are kept under his id, so they wait for the record. */
async function loadBanners(customer: Promise<unknown>) {
  const store = useBannerStore()
  const load = () => Promise.all([store.ensureBanners(), customer.then(store.ensureClosedBanners)])
  if (isRecordFresh) return void (await load())
  const { askAhead, loadAnswers } = useBannerActions()
  store.askForActiveBanners()
  askAhead()
  await load()
  await loadAnswers(store.banners.filter(({ id }) => store.isBannerActive(id)))
}

async function loadAccount() {
  const customerStore = useCustomerStore()
  const appStore = useAppStore()
  const customer = customerStore.loadCustomer({ force: !isRecordFresh })
  // Only the record tells whether this device shall get push messages.
  if (!customerStore.customer.getId()) customer.then(usePushNotificationsStore().setToken).catch(() => {})
  const menuStore = useCustomerMenuStore()
  const reload = Promise.all([customer, menuStore.loadMenu()])
  const isKnown = admittedId > 0 && customerStore.customer.getId() === admittedId && menuStore.menuItems.length > 0
  const account = isKnown ? ifSoon<unknown>(reload, reloadPatience) : reload
  const patience = account.then(async () => {
    if (!isKnown) await promiseTimeout(servicePatience)
  })
  await Promise.all([
    account,
    Promise.race([appStore.loadUiSettings(), patience]),
    Promise.race([loadBanners(customer), patience]).catch(() => {}),
  ])
  isRecordFresh = true
  admittedId = customerStore.customer.getId()
  await appStore.forceApplyThemeVariant()
  appStore.initMenuPosition()
  appStore.initEntryPage()
}

/** Loads what every signed-in page needs; answers with another address where this one is closed to the account. */
export async function admit(to: Target): Promise<NavigationGuardReturn> {
  await loadAccount()
  return findRedirect(to)
}
