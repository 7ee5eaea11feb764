// Cuts the characters that nearly every page shows out of Golos Text, so that a first visit loads 38 kB of fonts in place of
// 80. Other characters still come from the package's own files, when a page has one. To run it again:
//   npm install --no-save subset-font && node assets/fonts/subset.mjs
import { readFileSync, writeFileSync } from 'node:fs'
import subsetFont from 'subset-font'

const range = (from, to) =>
  Array.from({ length: to - from + 1 }, (_, index) => String.fromCodePoint(from + index)).join('')

// The ranges stand in src/uikit/style.css too.
const subsets = {
  latin: ['latin', `${range(0x20, 0x7e)}\u00a0§©«®°±·»×\u2009–—‘’‚“”„•…\u202f‹›€™−`],
  cyrillic: ['cyrillic', `Ё${range(0x410, 0x44f)}ё№`],
  ruble: ['latin-ext', '₽'],
}

for (const [name, [file, characters]] of Object.entries(subsets)) {
  const font = readFileSync(`node_modules/@fontsource-variable/golos-text/files/golos-text-${file}-wght-normal.woff2`)
  const subset = await subsetFont(font, characters, {
    targetFormat: 'woff2',
    variationAxes: { wght: { min: 400, max: 700 } },
  })
  writeFileSync(new URL(`golos-text-${name}.woff2`, import.meta.url), subset)
}
