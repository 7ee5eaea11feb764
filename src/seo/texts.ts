import { addonTexts } from '@/addons'
import type { TextSource } from '@/core/text/i18n'

/**
 * A tool's English together with that of the pieces that it is made of. In the tool's `texts.ts`:
 *
 *     export const texts: TextSource = async () => (await import('@/seo')).withSeoTexts(import('./en.json'))
 */
export async function withSeoTexts(own: ReturnType<TextSource>): ReturnType<TextSource> {
  const files = await Promise.all([addonTexts(), import('./en.json'), own])
  return { default: Object.assign({}, ...files.map((file) => file.default)) }
}
