import { computed, ref } from 'vue'

interface ChartTheme {
  /** For lines that have no colour of their own, in this order. */
  colors: Record<string, string>
  /** Those that begin with "--" are for the styles of the legend and the tooltip, the others for the canvas. */
  variables: Record<string, string>
}

const standard = {
  colors: {
    blue: '#0e7ce9',
    green: '#84cc16',
    orange: '#fb923c',
    red: '#ef4444',
    slate: '#64748b',
    fuchsia: '#d946ef',
    teal: '#14b8a6',
    indigo: '#6366f1',
    emerald: '#047857',
    violet: '#8b5cf6',
  },
  variables: {
    '--text-primary': '#27272a',
    '--text-secondary': '#a1a1aa',
    '--background-primary': '#ffffff',
    '--background-primary-accent': '253 253 254',
    '--background-secondary': '#f8f8f9',
    '--border-primary': '#cbd5e1',
    '--font-body': "'PT Sans', sans-serif",
    '--font-title': "'PT Sans Caption', sans-serif",
    '--shadow-primary': '203, 213, 225',
    yAxisLimitColor: '#dc2626',
    vLineColor: 'rgba(146, 149, 163, 0.5)',
    gridLinesColor: 'rgba(198, 208, 215, 0.4)',
    zeroLineColor: '#52525b',
    ticksTextColor: '#9295a3',
  },
} satisfies ChartTheme

const panelFont = "'Golos Text Variable', sans-serif"
const light: ChartTheme = {
  colors: standard.colors,
  variables: { ...standard.variables, '--font-body': panelFont, '--font-title': panelFont, ticksTextColor: '#71717a' },
}
const dark: ChartTheme = {
  colors: {
    ...standard.colors,
    blue: '#60a5fa',
    slate: '#a1b1c6',
    indigo: '#a5b4fc',
    emerald: '#34d399',
    violet: '#c4b5fd',
  },
  variables: {
    ...light.variables,
    '--text-primary': '#f4f4f5',
    '--text-secondary': '#c4c4cc',
    '--background-primary': '#383847',
    '--background-primary-accent': '72 72 80',
    '--background-secondary': '#484858',
    '--border-primary': '#71717a',
    '--shadow-primary': '24, 24, 27',
    yAxisLimitColor: '#f87171',
    vLineColor: 'rgba(212, 212, 216, 0.5)',
    gridLinesColor: 'rgba(212, 212, 216, 0.16)',
    zeroLineColor: '#d4d4d8',
    ticksTextColor: '#c4c4cc',
  },
}

const themes: Record<string, ChartTheme> = { default: standard, light, dark }
const name = ref('default')
const currentTheme = computed(() => themes[name.value] ?? standard)

/** The colours of all charts. The page's frame keeps `name` equal to the theme of the interface. */
export const useChartTheme = () => ({ name, currentTheme, themes })
