import { settings } from '@/config'
import { toAbsoluteUrl } from '@/uikit/browser/openUrl'

export interface Banner {
  path: string
  width: number
  height: number
}

const small = 'sm:grid-cols-3 md:grid-cols-4'
const medium = 'sm:grid-cols-2 md:grid-cols-3'
const large = 'sm:grid-cols-2'
const wide = 'sm:grid-cols-2 md:grid-cols-1'

/** By size: the columns of its grid and the height of its previews. */
const layouts = {
  '100x100': [small, 'h-28'],
  '125x125': [small, 'h-32'],
  '180x150': [medium, 'h-36'],
  '200x200': [medium, 'h-48'],
  '200x300': [medium, 'h-64'],
  '240x400': [large, 'h-80'],
  '250x250': [large, 'h-64'],
  '300x1050': [large, 'h-80'],
  '300x250': [large, 'h-56'],
  '300x280': [large, 'h-56'],
  '300x600': [large, 'h-80'],
  '320x50': [large, 'h-8'],
  '330x250': [large, 'h-48'],
  '336x280': [large, 'h-48'],
  '340x400': [large, 'h-64'],
  '468x60': [`${wide} xl:grid-cols-2`, 'h-12'],
  '728x90': [wide, 'h-20'],
  '800x600': [wide, 'h-80'],
  '970x90': [wide, 'h-6 md:h-12'],
  '1080x1080': [wide, 'h-64 md:h-80'],
  '1280x720': [wide, 'h-28 md:h-64'],
  '1600x720': [wide, 'h-28 md:h-64'],
}

type BannerSize = keyof typeof layouts
export const bannerSizes = Object.keys(layouts) as BannerSize[]

/** Partners' sites link to these files: one that has been published keeps its path. */
const motifs = ['hosting', 'cloud']

export function bannersOf(size: BannerSize) {
  const [width, height] = size.split('x').map(Number)
  const [columns, previewHeight] = layouts[size]
  const banners = motifs.map((motif): Banner => ({
    path: `/assets/img/promo/banners/${motif}-${size}.svg`,
    width,
    height,
  }))
  return { banners, columns, previewHeight }
}

const bannerAddress = ({ path }: Banner) => (settings.panelOrigin || toAbsoluteUrl('')) + path

export const bannerCodeOf = (banner: Banner, partnerCode: number) =>
  `<a href="${settings.siteUrl}/?id=${partnerCode}" target="_blank"><img src="${bannerAddress(banner)}" border="0"></a>`
