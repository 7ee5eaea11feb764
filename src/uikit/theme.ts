/** The panel's colours, in one place. `style.css` repeats those that pages need before the widget set has loaded. */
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
    'on-error': '#ffffff',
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
    'on-error': '#ffffff',
  },
} as const

export type ThemeName = keyof typeof themeColors

export const themeVariables = {
  'base-border-radius': '4px',
  'overlay-background': '#000000',
  'overlay-opacity': 0.4,
  'tooltip-background': '#334155',
  'tooltip-color': '#ffffff',
}

/** The widget set's way to write a colour: `rgb(var(--v-theme-primary))`. */
export const colorTriple = (hex: string) => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16)).join(',')
