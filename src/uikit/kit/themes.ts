import { registeredThemes, registerTheme, themeVars, type KitTheme } from './theme'

const named = (tokens: Record<string, string | number>) =>
  Object.fromEntries(Object.entries(tokens).map(([name, value]) => [`zui-${name}`, value]))

const widgetColor = (name: string, opacity?: number) =>
  opacity === undefined ? `rgb(var(--v-theme-${name}))` : `rgba(var(--v-theme-${name}), ${opacity})`

/** The panel's theme: the widget set's colours, so that the kit is dark whenever the panel is. */
const cp: KitTheme = {
  name: 'cp',
  tokens: named({
    ...Object.fromEntries(
      ['primary', 'secondary', 'tertiary', 'success', 'warning', 'error', 'info', 'surface', 'background'].map(
        (name) => [`color-${name}`, widgetColor(name)],
      ),
    ),
    ...Object.fromEntries(
      ['info-dimmed', 'success-dimmed', 'warning-dimmed', 'error-dimmed', 'rich-grey'].map((name) => [
        `color-${name}`,
        widgetColor(name),
      ]),
    ),
    ...Object.fromEntries(
      ['primary', 'secondary', 'success', 'warning', 'error', 'info', 'surface'].map((name) => [
        `color-on-${name}`,
        widgetColor(`on-${name}`),
      ]),
    ),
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
  }),
  display: { thresholds: { sm: 640, md: 768, lg: 1024, xl: 1280 }, mobileBreakpoint: 'sm' },
}

const plain: KitTheme = {
  tokens: named({
    'color-primary': '#0e7ce9',
    'color-secondary': '#71717a',
    'color-tertiary': '#d4d4d8',
    'color-success': '#4d7c0f',
    'color-warning': '#c2410c',
    'color-error': '#dc2626',
    'color-info': '#0e7ce9',
    'color-surface': '#ffffff',
    'color-surface-variant': '#f4f4f5',
    'color-background': '#ffffff',
    'color-border': '#e4e4e7',
    'color-on-surface': '#27272a',
    'color-on-surface-muted': '#52525b',
    'color-info-dimmed': '#b7d8f8',
    'color-success-dimmed': '#ecfccb',
    'color-warning-dimmed': '#fed7aa',
    'color-error-dimmed': '#fecaca',
    'font-body': 'var(--font-sans)',
    'font-size-md': '16px',
  }),
  tokensDark: named({
    'color-primary': '#60a5fa',
    'color-on-primary': '#18181b',
    'color-surface': '#27272a',
    'color-surface-variant': '#3f3f46',
    'color-background': '#18181b',
    'color-border': '#52525b',
    'color-on-surface': '#f4f4f5',
    'color-on-surface-bright': '#ffffff',
    'color-on-surface-muted': '#d4d4d8',
  }),
}
const site: KitTheme = { ...plain, name: 'site' }
const hp: KitTheme = { ...plain, name: 'hp' }

const builtIn = { site, cp, hp }
Object.values(builtIn).forEach(registerTheme)

/** A built-in theme by its name: "site", "cp" or "hp". */
export function getTheme(name: string): KitTheme {
  if (!Object.hasOwn(builtIn, name)) throw new Error(`[@zorun/uikit] неизвестная тема "${name}"`) // ru only
  return builtIn[name as keyof typeof builtIn]
}

const rule = (selector: string, vars: Record<string, string>) =>
  `${selector}{${Object.entries(vars)
    .map(([name, value]) => `${name}:${value}`)
    .join(';')}}`

/** The registered themes' values as a style sheet, so that no element needs them inline. */
export const tokenStyles = () =>
  [...registeredThemes()]
    .map((theme) => {
      const selector = `[data-zui-theme="${theme.name}"]`
      const dark = theme.tokensDark && rule(`${selector}[data-color-scheme="dark"]`, themeVars(theme, true))
      return rule(selector, themeVars(theme)) + (dark ?? '')
    })
    .join('')
