import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { colorTriple, themeColors } from './theme'

test('pages without the widget set have its colours', () => {
  const css = readFileSync('src/uikit/style.css', 'utf8')
  for (const [name, colors] of Object.entries(themeColors)) {
    const block = css.slice(css.indexOf(`.tw-theme-${name} {`)).split('}')[0]
    const found = [...block!.matchAll(/--v-theme-([\w-]+): ([^;]+);/g)].map(([, color, value]) => [
      color,
      value!.replaceAll(' ', ''),
    ])
    expect(Object.fromEntries(found)).toEqual(
      Object.fromEntries(Object.entries(colors).map(([color, hex]) => [color, colorTriple(hex)])),
    )
  }
})
