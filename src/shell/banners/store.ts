import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { isAbortError } from '@/core/errors/errors'
import { createServiceClient } from '@/core/transport/clients'
import { noCacheOptions } from '@/core/transport/requestPresets'
import { deleteCookie, readAllCookies, readCookie, writeCookie } from '@/core/storage/cookies'
import { forever, getStorageItem, removeStorageItem, setStorageItem } from '@/core/storage/storage'
import {
  BannerServiceHttpClient,
  CustomerBannerServiceHttpClient,
  type Banner,
} from '@/service-definitions/promoManager.v1'
import { useCustomerStore } from '@/session/customer'
import { onCustomerLeft } from '@/session/topicStore'

const closedCookie = '--zorun-closed-banners-'
const countsStorage = 'promo-manager'
const unlimited = 9999

/** Leaves out fields and items that are null: one of them would otherwise keep all banners away. */
export const withoutGaps = (banners: (Banner | null | undefined)[] = []): Banner[] =>
  banners
    .filter((banner) => banner != null)
    .map((banner) => {
      const filled = Object.entries(banner).filter(([, value]) => value != null)
      // An item that is null would fail the whole list.
      return Object.fromEntries(
        filled.map(([name, value]) => [name, Array.isArray(value) ? value.filter((item) => item != null) : value]),
      ) as Banner
    })

/** The panel's banners, and what this customer has closed and seen of them. Nothing here ever reports a failure. */
export const useBannerStore = defineStore('banner', () => {
  const bannerService = createServiceClient(BannerServiceHttpClient)
  const customerBannerService = createServiceClient(CustomerBannerServiceHttpClient)
  const customerStore = useCustomerStore()

  const banners = shallowRef<Banner[]>([])
  const closedBannerIds = ref(new Set<string>())
  /** In the list, but not meant for this customer (any more). */
  const inactiveBannerIds = ref(new Set<string>())
  const bannerViewCounts = ref(new Map<string, number>())

  /** Whether the three above are this customer's. Until then no banner shows, or one meant for others would. */
  const isCustomerKnown = ref(false)

  const isBannerActive = (id?: string) => !id || !(closedBannerIds.value.has(id) || inactiveBannerIds.value.has(id))
  const isBannerViewLimitReached = ({ id, max_views_per_customer: limit }: Banner) =>
    Boolean(id) && (bannerViewCounts.value.get(id!) ?? 0) >= (limit || unlimited)

  let listLoad: Promise<void> | undefined
  const ensureBanners = () =>
    (listLoad ??= bannerService.getBanners({ target: 'CP' }, noCacheOptions()).then(
      (reply) => void (banners.value = withoutGaps(reply.banner_list ?? [])),
      (error: unknown) => void (isAbortError(error) || (banners.value = [])),
    ))
  const reload = () => void (listLoad = undefined)

  /** The id of the customer whose lists these are. At the sign-out the customer store may have forgotten it already. */
  let owner = 0
  const closedKey = () => closedCookie + owner
  const countsKey = () => `view-counts-${owner}`

  async function saveClosed() {
    if (!owner) return
    await dropOtherCookies(closedKey())
    await writeCookie(closedKey(), [...closedBannerIds.value], 365)
  }
  function saveCounts() {
    const counts = Object.fromEntries(bannerViewCounts.value)
    if (owner) setStorageItem(countsKey(), counts, countsStorage, { lifetime: forever })
  }

  let activeLoad: ReturnType<typeof customerBannerService.getActiveBanners> | undefined
  /**
   * Needs no customer record, so the first page asks while it waits for that. Gives nothing back: a store makes a new promise
   * of what its functions return, and that one's failure would be told.
   */
  function askForActiveBanners() {
    activeLoad = customerBannerService.getActiveBanners({}, noCacheOptions())
    activeLoad.catch(() => {}) // `loadClosed` meets the failure
  }

  async function loadClosed(isCurrent: () => boolean) {
    await dropOtherCookies(closedKey())
    const closed = await readCookie<unknown>(closedKey())
    const counts = await getStorageItem<Record<string, unknown>>(countsKey(), countsStorage)
    if (!isCurrent()) return
    if (Array.isArray(closed)) for (const id of closed) closedBannerIds.value.add(String(id))
    for (const [id, count] of Object.entries(counts ?? {}))
      if (id && Number.isInteger(count) && Number(count) >= 0) bannerViewCounts.value.set(id, Number(count))

    await ensureBanners()
    if (!activeLoad) askForActiveBanners()
    const { banner_ids: activeIds = [], active_banners: active = [] } = await activeLoad!
    if (!isCurrent()) return
    for (const { banner_id: id, current_view_count: count = 0 } of active)
      if (id) bannerViewCounts.value.set(id, Math.max(bannerViewCounts.value.get(id) ?? 0, count))
    for (const { id } of banners.value) if (id && !activeIds.includes(id)) inactiveBannerIds.value.add(id)
    void saveClosed()
    saveCounts()
  }

  let closedLoad: Promise<void> | undefined
  /** Does nothing, and remembers nothing, before the customer is known: the list belongs to one account. */
  async function ensureClosedBanners() {
    const customerId = customerStore.customer.getId()
    if (!(customerId > 0)) return
    if (!closedLoad) {
      owner = customerId
      const own: Promise<void> = loadClosed(() => closedLoad === own)
        .catch(() => {})
        .then(() => {
          if (closedLoad === own) isCustomerKnown.value = true
        })
      closedLoad = own
    }
    await closedLoad
  }

  async function closeBanner(id?: string) {
    if (!id) return
    closedBannerIds.value.add(id)
    await saveClosed()
    customerBannerService.closeBanner({ banner_id: id }).catch(() => {})
  }

  function registerBannerView(id?: string) {
    if (!id) return
    bannerViewCounts.value.set(id, (bannerViewCounts.value.get(id) ?? 0) + 1)
    saveCounts()
  }

  function reset() {
    if (owner) {
      removeStorageItem(countsKey(), countsStorage)
      void deleteCookie(closedKey())
    }
    owner = 0
    isCustomerKnown.value = false
    closedBannerIds.value.clear()
    inactiveBannerIds.value.clear()
    bannerViewCounts.value.clear()
    closedLoad = undefined
    activeLoad = undefined
    if (!banners.value.length) reload() // a list on its way is called off with everything else
  }
  onCustomerLeft(reset)

  return {
    banners,
    closedBannerIds,
    inactiveBannerIds,
    bannerViewCounts,
    isCustomerKnown,
    isBannerActive,
    isBannerViewLimitReached,
    ensureBanners,
    askForActiveBanners,
    ensureClosedBanners,
    closeBanner,
    registerBannerView,
    reload,
    reset,
  }
})

/** The room for cookies is small: one account's list goes when the next one's comes. */
async function dropOtherCookies(own: string) {
  for (const name of readAllCookies().keys())
    if (name.startsWith(closedCookie) && name !== own) await deleteCookie(name)
}
