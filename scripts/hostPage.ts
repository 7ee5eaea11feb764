import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { HtmlTagDescriptor, Plugin } from 'vite'
import { backgrounds, buildAppImages, screens, touchIcons } from './appImages.ts'

const link = (attrs: HtmlTagDescriptor['attrs']): HtmlTagDescriptor => ({ tag: 'link', attrs, injectTo: 'head' })

/** What a phone shows for the panel on its home screen, and while it starts from there. */
const phonePictures = () => [
  ...touchIcons.map((size) =>
    link({
      rel: 'apple-touch-icon-precomposed',
      href: `/app/icon-${size}.png`,
      sizes: size > 57 && `${size}x${size}`,
    }),
  ),
  ...screens.flatMap(([width, height, ratio]) =>
    Object.keys(backgrounds).flatMap((scheme) =>
      ['portrait', 'landscape'].map((orientation) => {
        const size = [width * ratio, height * ratio]
        if (orientation === 'landscape') size.reverse()
        return link({
          rel: 'apple-touch-startup-image',
          href: `/app/start-${size.join('x')}-${scheme}.png`,
          media: `(device-width: ${width}px) and (device-height: ${height}px) and (-webkit-device-pixel-ratio: ${ratio}) and (orientation: ${orientation}) and (prefers-color-scheme: ${scheme})`,
        })
      }),
    ),
  ),
]

/** Completes index.html: pictures for phones, and in a build what the page and its files were built from. */
export function hostPage(buildId: string): Plugin {
  const builtAt = Date.now()
  let folder = ''
  return {
    name: 'host-page',
    configResolved({ root, build }) {
      folder = resolve(root, build.outDir)
      if (!process.env.VITEST) buildAppImages()
    },
    transformIndexHtml: () => [
      ...phonePictures(),
      {
        tag: 'script',
        attrs: { type: 'application/json', id: 'page-state' },
        children: JSON.stringify({ prerenderedAt: builtAt, serverRendered: false }),
        injectTo: 'body',
      },
    ],
    generateBundle() {
      const source = JSON.stringify({ id: buildId, timestamp: builtAt })
      this.emitFile({ type: 'asset', fileName: 'dist/builds/latest.json', source })
    },
    /** A file that was changed on its way to the browser is not run. */
    writeBundle() {
      const page = join(folder, 'index.html')
      const html = readFileSync(page, 'utf8').replace(/ crossorigin (?:src|href)="([^"]+)"/g, (attributes, file) => {
        const digest = createHash('sha384')
          .update(readFileSync(join(folder, file)))
          .digest('base64')
        return `${attributes} integrity="sha384-${digest}"`
      })
      writeFileSync(page, html)
      writeFileSync(join(folder, '404.html'), html)
    },
  }
}
