import { settings } from '@/config'

/** What the image proxy can do to a picture, with its short names. */
const options = {
  resize: 'rs',
  size: 's',
  fit: 'rt',
  width: 'w',
  height: 'h',
  dpr: 'dpr',
  enlarge: 'el',
  extend: 'ex',
  gravity: 'g',
  crop: 'c',
  padding: 'pd',
  trim: 't',
  rotate: 'rot',
  quality: 'q',
  maxBytes: 'mb',
  background: 'bg',
  backgroundAlpha: 'bga',
  blur: 'bl',
  sharpen: 'sh',
  watermark: 'wm',
  preset: 'pr',
  cacheBuster: 'cb',
  stripMetadata: 'sm',
  stripColorProfile: 'scp',
  autoRotate: 'ar',
  filename: 'fn',
  format: 'f',
} as const
const fits: Record<string, string> = { contain: 'fit', cover: 'fill', fill: 'force', inside: 'fit', outside: 'fill' }

export type ImageModifiers = Partial<Record<keyof typeof options, string | number>>

const providers = {
  base: { prefix: 'b', assets: 'cp' },
  avatar: { prefix: 'a', assets: '' },
}

const join = (...parts: string[]) =>
  parts
    .map((part) => part.replace(/^\/+|\/+$/g, ''))
    .filter(Boolean)
    .join('/')

function processing(modifiers: ImageModifiers) {
  return Object.entries(options)
    .filter(([name]) => modifiers[name as keyof ImageModifiers] !== undefined)
    .map(([name, short]) => {
      const value = modifiers[name as keyof ImageModifiers]!
      return `${short}:${name === 'fit' ? (fits[value] ?? value) : value}`
    })
    .join('/')
}

/**
 * The address of a picture: through the image proxy, which resizes it and sends WebP. Pictures of outside hosts keep their
 * address, and without a proxy (an empty setting) the panel's own files do too.
 */
export function imageAddress(
  source: string,
  modifiers: ImageModifiers = {},
  provider: keyof typeof providers = 'base',
): string {
  const proxy = settings.APP_CLIENT_IMG_PROXY_BASE_URL.replace(/\/+$/, '')
  if (!proxy) return source
  const { prefix, assets } = providers[provider]
  const withFormat = (path: string) => {
    if (modifiers.format) return `${path}@.${modifiers.format}`
    return path.endsWith('.svg') ? path : `${path}@.webp`
  }
  const own = ['https', 'http'].map((scheme) => `${scheme}://${location.host}/`).find((at) => source.startsWith(at))
  if (provider === 'base' && own)
    return `${proxy}/${join('cp', processing(modifiers), 'plain', withFormat(source.slice(own.length)))}`
  if (source.startsWith('https')) return source
  return `${proxy}/${join(prefix, processing(modifiers), 'plain', assets, withFormat(source))}`
}

/** A picture of the panel's own files as it is, for places that read no WebP. */
export const originalImageAddress = (path: string) => {
  const proxy = settings.APP_CLIENT_IMG_PROXY_BASE_URL.replace(/\/+$/, '')
  return proxy ? `${proxy}/${join('b/plain/cp', path)}` : path
}

/** `src` and `srcset` of an image that is sharp on dense screens too. */
export function imageSources(source: string, modifiers: ImageModifiers & { width: number; height?: number }) {
  const { width, height } = modifiers
  const twice = { ...modifiers, width: width * 2, ...(height && { height: height * 2 }) }
  const src = imageAddress(source, modifiers)
  return { src, srcset: `${src} 1x, ${imageAddress(source, twice)} 2x` }
}
