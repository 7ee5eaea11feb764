/** Banners: what the promotion manager shows to everybody, and what it knows about one customer. */
import { defineService, get, names, post, type Empty, type Refusal } from './defineService'

export const BannerType = names('BANNER_TYPE_UNSPECIFIED', 'SUCCESS', 'INFO', 'WARNING', 'ERROR', 'CUSTOM', 'NEWS')
export type BannerType = keyof typeof BannerType
export const BannerTarget = names('BANNER_TARGET_UNSPECIFIED', 'CP', 'SITE')
export type BannerTarget = keyof typeof BannerTarget
export const ButtonType = names('BUTTON_TYPE_UNSPECIFIED', 'FILLED', 'OUTLINED', 'FLAT')
export type ButtonType = keyof typeof ButtonType
export const HitEventType = names('HIT_EVENT_TYPE_UNSPECIFIED', 'HIT_EVENT_TYPE_VIEW', 'HIT_EVENT_TYPE_CLICK')
export type HitEventType = keyof typeof HitEventType
export const HitEntityType = names(
  'HIT_ENTITY_TYPE_UNSPECIFIED',
  'HIT_ENTITY_TYPE_BANNER',
  'HIT_ENTITY_TYPE_BUTTON',
  'HIT_ENTITY_TYPE_CLOSE_BUTTON',
)
export type HitEntityType = keyof typeof HitEntityType

export interface BannerButton {
  id?: string
  type?: ButtonType
  text_ru?: string
  text_en?: string
  url?: string
  /** Name of a dialog or an action that the panel knows. */
  action?: string
}
export interface Banner {
  /** A banner without one is never counted, closed or tracked. */
  id?: string
  name?: string
  type?: BannerType
  slots?: { id?: string; name?: string }[]
  /** In the language of banner conditions; empty: always. */
  condition?: string
  /** Markdown; may hold expressions in double braces. */
  text_ru?: string
  text_en?: string
  sub_text_ru?: string
  sub_text_en?: string
  icon?: string
  closable?: boolean
  background_image?: string
  link?: string
  buttons?: BannerButton[]
  /** 0 or absent: no limit that matters. */
  max_views_per_customer?: number
}

export interface HitRequest {
  event_type: HitEventType
  entity_type: HitEntityType
  entity_id: string
  target: BannerTarget
  /** The same for all visits of one browser. */
  uid: string
  customer_id: string
  url: string
}

export class BannerServiceHttpClient extends defineService(
  'zorun.promoManagerPublic.v1.banner.BannerServiceHttpClient',
  {
    getBanners: get<{ target: BannerTarget }, { banner_list?: Banner[] }>('/v1/promo-manager/banners'),
    getPreviewBanner: get<{ banner_name: string }, { banner?: Banner }>('/v1/promo-manager/preview/{banner_name}'),
    hit: post<HitRequest, { error?: Refusal<'INVALID_EVENT'> }>('/v1/promo-manager/hit'),
  },
) {}

export interface GetActiveBannersResponse {
  banner_ids?: string[]
  active_banners?: { banner_id?: string; current_view_count?: number }[]
}

export class CustomerBannerServiceHttpClient extends defineService(
  'zorun.promoManagerCustomerProtected.v1.customerBanner.CustomerBannerServiceHttpClient',
  {
    closeBanner: post<{ banner_id: string }, { error?: Refusal<'BANNER_NOT_FOUND'> }>(
      '/v1/promo-manager-customer-protected/customer-banner/{banner_id}/close',
    ),
    getActiveBanners: get<Empty, GetActiveBannersResponse>(
      '/v1/promo-manager-customer-protected/customer-banner/active',
    ),
  },
) {}
