import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { themeColors } from './theme'

/** The widget set's way to write a colour: `rgb(var(--v-theme-primary))`. */
const colorTriple = (hex: string) => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16)).join(',')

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
