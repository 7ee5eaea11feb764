import { singleFlight } from '@/core/async/singleFlight'
import { publicPath } from '@/core/links/addresses'
import { createServiceClient } from '@/core/transport/clients'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import { generateUuid } from '@/core/uuid'
import {
  BannerServiceHttpClient,
  type Banner,
  type BannerButton,
  type HitEntityType,
  type HitEventType,
} from '@/service-definitions/promoManager.v1'
import { useCustomerStore } from '@/session/customer'
import { useBannerStore } from './store'

const visitorCookie = '--zorun-visitor'

/** The same for all visits of one browser. */
const visitorId = () =>
  singleFlight('visitorId', async () => {
    const known = await readCookie(visitorCookie)
    if (known) return known
    const id = generateUuid()
    await writeCookie(visitorCookie, id, 365)
    return id
  })

/** Tells the promotion manager what was seen and clicked. Each instance counts a banner's view once. */
export function useBannerTracking() {
  const service = createServiceClient(BannerServiceHttpClient)
  const customerStore = useCustomerStore()
  const bannerStore = useBannerStore()
  const viewed = new Set<string>()

  async function hit(event: HitEventType, entity: HitEntityType, id: string) {
    try {
      const message = {
        event_type: event,
        entity_type: entity,
        entity_id: id,
        target: 'CP' as const,
        uid: await visitorId(),
        customer_id: String(customerStore.customer.getId()),
        url: location.origin + publicPath(), // a query may hold a ticket's text
      }
      await service.hit(message, noInvalidateOptions())
    } catch {
      // counting must never disturb the customer
    }
  }
  const click = (entity: HitEntityType, id?: string) => {
    if (id) void hit('HIT_EVENT_TYPE_CLICK', entity, id)
  }

  return {
    trackBannerView({ id }: Banner) {
      if (!id || viewed.has(id)) return
      viewed.add(id)
      bannerStore.registerBannerView(id)
      void hit('HIT_EVENT_TYPE_VIEW', 'HIT_ENTITY_TYPE_BANNER', id)
    },
    trackBannerClick: ({ id }: Banner) => click('HIT_ENTITY_TYPE_BANNER', id),
    trackBannerClose: ({ id }: Banner) => click('HIT_ENTITY_TYPE_CLOSE_BUTTON', id),
    trackButtonClick: (_banner: Banner, { id }: BannerButton) => click('HIT_ENTITY_TYPE_BUTTON', id),
  }
}
