import { currentLocale } from '@/core/text/i18n'
import type { Banner, BannerType } from '@/service-definitions/promoManager.v1'
import { settings } from '@/config'
import { hasDialog } from '../sections/dialogs'
import { hasNewYearPromotion } from '../sections/newYearPromotion'

const displayTypes = {
  SUCCESS: 'success',
  INFO: 'info',
  WARNING: 'warning',
  ERROR: 'error',
  CUSTOM: 'custom',
  NEWS: 'news',
} as const
export type DisplayType = (typeof displayTypes)[keyof typeof displayTypes]

export const displayType = (type: BannerType | undefined): DisplayType =>
  displayTypes[type as keyof typeof displayTypes] ?? 'info'

/** A banner record's text of the interface's language. */
export const translationOf = (texts: { ru?: string; en?: string }) => texts[currentLocale()] ?? ''

/** Whether this banner opens the New Year promotion. For customers who can't take part it is an ordinary one. */
export const isNewYearBanner = ({ id, name }: Pick<Banner, 'id' | 'name'>) =>
  Boolean(settings.newYearBannerId) && [id, name].includes(settings.newYearBannerId) && hasNewYearPromotion()

/** A click on the banner itself opens a dialog: the New Year promotion, or the one registered under the banner's name. */
export const opensDialog = (banner: Banner) => isNewYearBanner(banner) || hasDialog(banner.name ?? '')

/** A banner of the provider with its text filled in. */
export interface ShownBanner {
  banner: Banner
  text: string
  type: DisplayType
}

/** Every event of a slot says which banner it is about. */
export interface BannerEvent {
  component: { bannerId?: string }
  banner: Banner
}
export type { Banner }
