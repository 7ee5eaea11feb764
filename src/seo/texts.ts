import { addonTexts } from '@/addons'
import type { TextSource } from '@/core/text/i18n'

/**
 * A tool's English together with that of the pieces that it is made of. Call it from a lazily loaded file, as
 * `site-analyzer/english.ts` does: imported by a `section.ts`, this door would come with the first signed-in page.
 */
export async function withSeoTexts(own: ReturnType<TextSource>): ReturnType<TextSource> {
  const files = await Promise.all([addonTexts(), import('./en.json'), own])
  return { default: Object.assign({}, ...files.map((file) => file.default)) }
}
