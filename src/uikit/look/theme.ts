/**
 * The panel's colours, in one place. `style.css` repeats them for pages without the widget set. Those that end in "-text"
 * and "-fill" are the same colours where small text stands in them or on them: dark or light enough to be read by everyone.
 */
export const themeColors = {
  light: {
    background: '#f1f1f4',
    surface: '#ffffff',
    primary: '#0e7ce9',
    secondary: '#a1a1aa',
    tertiary: '#d4d4d8',
    info: '#0e7ce9',
    error: '#ef4444',
    warning: '#fb923c',
    success: '#65a30d',
    'info-dimmed': '#b7d8f8',
    'error-dimmed': '#fecaca',
    'warning-dimmed': '#fed7aa',
    'success-dimmed': '#ecfccb',
    'rich-grey': '#334155',
    'light-grey': '#f8f8f9',
    'on-background': '#27272a',
    'on-surface': '#27272a',
    'on-primary': '#ffffff',
    'on-secondary': '#18181b',
    'on-error': '#ffffff',
    'on-warning': '#18181b',
    'on-success': '#ffffff',
    'on-info': '#ffffff',
    'primary-text': '#0a66c2',
    'error-text': '#c02626',
    'warning-text': '#a84407',
    'success-text': '#467008',
    'primary-fill': '#0d74da',
    'error-fill': '#dc2626',
    'success-fill': '#4d7c0f',
  },
  dark: {
    background: '#383847',
    surface: '#484850',
    primary: '#60a5fa',
    secondary: '#71717a',
    tertiary: '#a1a1aa',
    info: '#60a5fa',
    error: '#ef4444',
    warning: '#ea580c',
    success: '#84cc16',
    'info-dimmed': '#597caa',
    'error-dimmed': '#85373c',
    'warning-dimmed': '#805443',
    'success-dimmed': '#506735',
    'rich-grey': '#334155',
    'light-grey': '#52525b',
    'on-background': '#f4f4f5',
    'on-surface': '#f4f4f5',
    'on-primary': '#18181b',
    'on-secondary': '#ffffff',
    'on-error': '#ffffff',
    'on-warning': '#18181b',
    'on-success': '#18181b',
    'on-info': '#18181b',
    'primary-text': '#a5cdfd',
    'error-text': '#fdbcbc',
    'warning-text': '#fdba74',
    'success-text': '#a8dd55',
    'primary-fill': '#60a5fa',
    'error-fill': '#dc2626',
    'success-fill': '#84cc16',
  },
} as const

export type ThemeName = keyof typeof themeColors

export const themeVariables = {
  'medium-emphasis-opacity': 0.7,
  'base-border-radius': '4px',
  'overlay-background': '#000000',
  'overlay-opacity': 0.4,
  'tooltip-background': '#334155',
  'tooltip-color': '#ffffff',
}

/** The widget set's way to write a colour: `rgb(var(--v-theme-primary))`. */
export const colorTriple = (hex: string) => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16)).join(',')
