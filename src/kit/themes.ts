/*
 * Defines the built-in themes, registers them when the module is first imported, and writes the
 * registered themes out as CSS. Token tables are kept under short names, get their "zui-" from
 * `named`, and become variables with a leading "--" only in `themeVars`. The registry is shared
 * with './theme': the values that `tokenStyles` prints are the same ones that `themeTokenDiff`
 * leaves out of an element's inline styles. The sheet therefore has to be on the page for a
 * built-in theme to show its values.
 */
import { registeredThemes, registerTheme, themeVars, type KitTheme } from './theme'

/**
 * Turns 'color-primary' into 'zui-color-primary'. Layers that override a token must use the long
 * name, since merging compares keys as they are.
 */
const named = (tokens: Record<string, string | number>) =>
  Object.fromEntries(Object.entries(tokens).map(([name, value]) => [`zui-${name}`, value]))

/**
 * The variable has to hold bare, comma-separated channels and not a finished colour, as it is
 * placed inside the brackets: ('on-surface', 0.68) gives rgba(var(--v-theme-on-surface), 0.68).
 * Comparing with undefined lets an opacity of 0 through.
 */
const widgetColor = (name: string, opacity?: number) =>
  opacity === undefined ? `rgb(var(--v-theme-${name}))` : `rgba(var(--v-theme-${name}), ${opacity})`

/**
 * For colours with the same name on both sides: 'warning' gives 'color-warning' from
 * --v-theme-warning. Tokens that take their value from a differently named colour are spelled out
 * in `cp`.
 */
const widgetColors = (names: string[]) => Object.fromEntries(names.map((name) => [`color-${name}`, widgetColor(name)]))

/** The panel's theme: the widget set's colours, so that the kit is dark whenever the panel is. */
const cp: KitTheme = {
  name: 'cp',
  tokens: named({
    ...widgetColors(['secondary', 'tertiary', 'warning', 'surface', 'background']),
    ...widgetColors(['info-dimmed', 'success-dimmed', 'warning-dimmed', 'error-dimmed', 'rich-grey']),
    ...widgetColors(['on-primary', 'on-secondary', 'on-success', 'on-warning', 'on-error', 'on-info', 'on-surface']),
    ...widgetColors(['primary-text', 'success-text', 'warning-text', 'error-text']),
    'color-info-text': widgetColor('primary-text'),
    'color-secondary-text': widgetColor('on-surface', 0.8),
    'color-primary': widgetColor('primary-fill'),
    'color-success': widgetColor('success-fill'),
    'color-error': widgetColor('error-fill'),
    'color-info': widgetColor('primary-fill'),
    'color-surface-light': widgetColor('light-grey'),
    'color-surface-variant': widgetColor('light-grey'),
    'color-surface-variant-strong': widgetColor('rich-grey'),
    'color-on-surface-variant-strong': '#fff',
    'color-on-surface-bright': widgetColor('on-surface'),
    'color-on-surface-muted': widgetColor('on-surface', 0.68),
    'color-border': widgetColor('on-surface', 0.12),
    'overlay-opacity': 0.4,
    'tooltip-background': 'rgb(var(--v-tooltip-background))',
    'tooltip-color': 'rgb(var(--v-tooltip-color))',
    'font-body': 'var(--font-sans)',
    'font-size-md': '14px',
    'font-weight-medium': 600,
    'dialog-radius': '8px',
    'card-radius': '8px',
    'card-subtitle-opacity': 0.85,
    'plain-opacity': 0.9,
    'state-activated-opacity': 0.08,
  }),
  components: {
    input: { defaults: { root: { hideDetails: 'auto' } } },
    select: { defaults: { root: { hideDetails: 'auto' } } },
    'checkbox-btn': { defaults: { root: { density: 'compact' } } },
  },
  display: { thresholds: { sm: 640, md: 768, lg: 1024, xl: 1280 }, mobileBreakpoint: 'sm' },
}

/** The look of pages outside of the panel: the same names with values of their own. */
const plain: KitTheme = {
  tokens: named({
    'color-primary': '#0d74da',
    'color-secondary': '#71717a',
    'color-tertiary': '#d4d4d8',
    'color-success': '#4d7c0f',
    'color-warning': '#c2410c',
    'color-error': '#dc2626',
    'color-info': '#0d74da',
    'color-surface': '#ffffff',
    'color-surface-light': '#f4f4f5',
    'color-surface-variant': '#f4f4f5',
    'color-surface-variant-strong': '#334155',
    'color-background': '#ffffff',
    'color-border': '#e4e4e7',
    'color-info-dimmed': '#b7d8f8',
    'color-success-dimmed': '#ecfccb',
    'color-warning-dimmed': '#fed7aa',
    'color-error-dimmed': '#fecaca',
    'color-rich-grey': '#334155',
    ...Object.fromEntries(
      ['primary', 'secondary', 'success', 'warning', 'error', 'info', 'surface-variant-strong'].map((name) => [
        `color-on-${name}`,
        '#ffffff',
      ]),
    ),
    'color-on-surface': '#27272a',
    'color-on-surface-bright': '#18181b',
    'color-on-surface-muted': '#52525b',
    'color-primary-text': '#0a66c2',
    'color-secondary-text': '#52525b',
    'color-success-text': '#467008',
    'color-warning-text': '#a84407',
    'color-error-text': '#c02626',
    'color-info-text': '#0a66c2',
    'overlay-opacity': 0.4,
    'tooltip-background': '#334155',
    'tooltip-color': '#ffffff',
    'font-body': 'var(--font-sans)',
    'font-size-md': '16px',
    'font-weight-medium': 600,
    'dialog-radius': '8px',
    'card-radius': '8px',
    'card-subtitle-opacity': 0.85,
    'plain-opacity': 0.9,
    'state-activated-opacity': 0.08,
  }),
  tokensDark: named({
    'color-primary': '#60a5fa',
    'color-on-primary': '#18181b',
    'color-info': '#60a5fa',
    'color-on-info': '#18181b',
    'color-surface': '#27272a',
    'color-surface-light': '#3f3f46',
    'color-surface-variant': '#3f3f46',
    'color-background': '#18181b',
    'color-border': '#52525b',
    'color-on-surface': '#f4f4f5',
    'color-on-surface-bright': '#ffffff',
    'color-on-surface-muted': '#d4d4d8',
    'color-primary-text': '#a5cdfd',
    'color-secondary-text': '#d4d4d8',
    'color-success-text': '#a8dd55',
    'color-warning-text': '#fdba74',
    'color-error-text': '#fdbcbc',
    'color-info-text': '#a5cdfd',
  }),
}
/**
 * `site` and `hp` share the token objects of `plain`, so changing one in place would change both.
 * To let them differ, merge a layer or spread the tokens anew.
 */
const site: KitTheme = { ...plain, name: 'site' }
const hp: KitTheme = { ...plain, name: 'hp' }

/**
 * The order here is also the order of the rules in the style sheet, since the registry is a Map
 * and keeps insertion order.
 */
const builtIn = { site, cp, hp }
// Has to run before any diff is taken: for a name that is not registered, `themeTokenDiff` returns
// the theme's full set of variables.
Object.values(builtIn).forEach(registerTheme)

/** A built-in theme by its name: "site", "cp" or "hp". */
export function getTheme(name: string): KitTheme {
  // A plain lookup would find inherited members such as `toString` and return a function as the
  // theme.
  if (!Object.hasOwn(builtIn, name)) throw new Error(`[@zorun/uikit] неизвестная тема "${name}"`) // ru only
  return builtIn[name as keyof typeof builtIn]
}

/**
 * For example, rule('a', { '--x': '1', '--y': '2' }) gives "a{--x:1;--y:2}".
 */
const rule = (selector: string, vars: Record<string, string>) =>
  `${selector}{${Object.entries(vars)
    .map(([name, value]) => `${name}:${value}`)
    .join(';')}}`

/** The registered themes' values as a style sheet, so that no element needs them inline. */
export const tokenStyles = () =>
  [...registeredThemes()]
    .map((theme) => {
      // The theme's name is the link between sheet and element: the rule applies where
      // `data-zui-theme` carries exactly this name.
      const selector = `[data-zui-theme="${theme.name}"]`
      // The dark rule holds the light values with the dark ones laid over them, so it is complete
      // by itself: for `site`, --zui-color-primary becomes #60a5fa while --zui-font-size-md stays
      // 16px. Its second attribute makes it more specific than the light rule. `cp` has no dark
      // tokens and gets no such rule, because its colours point at variables that change on their
      // own.
      const dark = theme.tokensDark && rule(`${selector}[data-color-scheme="dark"]`, themeVars(theme, true))
      // Without the fallback, a theme that has no dark tokens would add the text "undefined" to
      // the sheet.
      return rule(selector, themeVars(theme)) + (dark ?? '')
    })
    .join('')
