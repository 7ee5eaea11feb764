/*
 * Checks how theme layers are merged and what classes, default props and style variables come out
 * of the result. Most cases lay small partial themes over `base` and read one part back through
 * the same functions the components would use. The last two work with the built-in themes, which
 * importing './themes' registers; the diff has nothing to compare with before that.
 */
import { expect, test } from 'vitest'
import {
  emptyTheme,
  mergeThemes,
  themeTokenDiff,
  uiKitClass,
  uiKitDefaults,
  type ClassFunction,
  type KitTheme,
} from './theme'
import { getTheme } from './themes'

/**
 * No `prefix` here, so the base classes fall back to "zui-".
 */
const base: KitTheme = {
  name: 'base',
  rootClass: 'x',
  tokens: { 'zui-a': 1, 'zui-b': 2 },
  tokensDark: { 'zui-a': 3 },
  components: { card: { class: { title: 'big' }, defaults: { root: { flat: true, border: true } } } },
  display: { thresholds: { sm: 640 }, mobileBreakpoint: 'md' },
}

test('without layers a theme stays the very same', () => {
  expect(mergeThemes(base)).toBe(base)
  expect(mergeThemes(base, undefined)).toBe(base)
})

// Layers are folded from left to right, which is why the root classes nest: the first step gives
// ['x', 'a'], the second wraps it into [['x', 'a'], 'b'].
test.each<[string, KitTheme[], Partial<KitTheme>]>([
  ['tokens key by key', [{ tokens: { 'zui-b': 5 } }], { tokens: { 'zui-a': 1, 'zui-b': 5 } }],
  ['dark tokens as a whole', [{ tokensDark: { 'zui-b': 5 } }], { tokensDark: { 'zui-b': 5 } }],
  ['root classes add up', [{ rootClass: 'a' }, { rootClass: 'b' }], { rootClass: [['x', 'a'], 'b'] }],
  ['a name is replaced, an absent one stays', [{ name: 'new' }, {}], { name: 'new' }],
  [
    'display field by field',
    [{ display: { thresholds: { md: 700 } } }],
    { display: { thresholds: { sm: 640, md: 700 }, mobileBreakpoint: 'md' } },
  ],
])('merging: %s', (_, layers, expected) => expect(mergeThemes(base, ...layers)).toMatchObject(expected))

test('classes of a part', () => {
  const seen: unknown[] = []
  const shout: ClassFunction = ({ base, block, part }) => {
    seen.push(base)
    return `${block}-${part}!`
  }
  const layer = (title: string | ClassFunction): KitTheme => ({ components: { card: { class: { title } } } })
  const classOf = (theme: KitTheme, part = 'title') => uiKitClass(theme, 'card', part, {})

  expect(classOf(emptyTheme, 'root')).toBe('zui-card')
  expect(classOf(base)).toEqual(['zui-card__title', 'big'])
  expect(classOf(mergeThemes(base, layer('red')))).toEqual(['zui-card__title', ['big', 'red']])
  expect(classOf(mergeThemes(base, layer(shout)))).toEqual(['zui-card__title', 'card-title!'])
  expect(classOf(mergeThemes(base, layer(shout), layer('late')))).toEqual(['zui-card__title', ['card-title!', 'late']])
  // One entry for each of the two calls with `shout`. It gets 'big' and not 'zui-card__title',
  // because the merged function puts the lower layer's result in place of `base`.
  expect(seen).toEqual(['big', 'big']) // what the layer below gave, already evaluated
  expect(classOf(mergeThemes(base, { prefix: false }))).toBe('big')
  expect(classOf(mergeThemes(base, { prefix: false }), 'text')).toBeUndefined()
})

test('default props of a part', () => {
  const theme = mergeThemes(base, { components: { card: { defaults: { root: { flat: false }, text: { tag: 'p' } } } } })
  // Parts merge prop by prop, so `border` survives a layer that only sets `flat`.
  expect(uiKitDefaults(theme, 'card', 'root')).toEqual({ flat: false, border: true })
  expect(uiKitDefaults(theme, 'card', 'text')).toEqual({ tag: 'p' })
  expect(uiKitDefaults(theme, 'button', 'root')).toBeUndefined()
})

test('elements carry only what departs from the style sheet', () => {
  const site = getTheme('site')
  expect(themeTokenDiff(getTheme('cp'))).toEqual({})
  // The merged theme is still called 'site', and by that name the diff finds the registered
  // values.
  expect(themeTokenDiff(mergeThemes(site, { tokens: { 'zui-radius-base': '9px' } }))).toEqual({
    '--zui-radius-base': '9px',
  })
  expect(themeTokenDiff(site, true)).toEqual({})
  // Nothing is registered as 'own', so all its variables come back, numbers as strings and a
  // leading "--" not doubled.
  expect(themeTokenDiff({ name: 'own', tokens: { '--x': 1 } })).toEqual({ '--x': '1' })
  // Every plain object inherits `toString`; only a check for own keys turns the name down.
  expect(() => getTheme('toString')).toThrow('[@zorun/uikit] неизвестная тема "toString"')
})

// CSS variables are inherited: a token that the inner theme lacked would keep the outer theme's
// value, so both must name the same ones.
test('a theme inside another leaves none of its values standing', () => {
  const names = (theme: string) => Object.keys(getTheme(theme).tokens!).sort()
  expect(names('site')).toEqual(names('cp'))
})
