import { computed, reactive, shallowRef } from 'vue'
import { useUiKitTheme } from './context'

const hasWindow = typeof window !== 'undefined'

/** What runs the page, read from the browser's own words. */
export function detectPlatform() {
  const userAgent = hasWindow ? navigator.userAgent : 'ssr'
  const names = (pattern: RegExp) => pattern.test(userAgent)
  return {
    android: names(/android/i),
    ios: names(/iphone|ipad|ipod/i),
    electron: names(/electron/i),
    chrome: names(/chrome/i),
    edge: names(/edge/i),
    firefox: names(/firefox/i),
    opera: names(/opera/i),
    win: names(/win/i),
    mac: names(/mac/i),
    linux: names(/linux/i),
    touch: hasWindow && ('ontouchstart' in window || navigator.maxTouchPoints > 0),
    ssr: !hasWindow,
  }
}

const width = shallowRef(0)
const height = shallowRef(0)
function update() {
  if (!hasWindow) return
  width.value = window.innerWidth
  height.value = window.innerHeight
}
let listening = false

const names = ['xs', 'sm', 'md', 'lg', 'xl', 'xxl'] as const
const defaultThresholds: Record<string, number> = { xs: 0, sm: 600, md: 960, lg: 1280, xl: 1920, xxl: 2560 }

/** The window's size in the breakpoints of the current theme. One listener serves the whole page. */
export function useKitDisplay() {
  if (!listening && hasWindow) {
    listening = true
    update()
    window.addEventListener('resize', update, { passive: true })
  }
  const theme = useUiKitTheme()
  const thresholds = computed(() => ({ ...defaultThresholds, ...theme.value.display?.thresholds }))
  const mobileBreakpoint = computed(() => theme.value.display?.mobileBreakpoint ?? 'lg')
  /** Place of the window's width among the names. */
  const size = computed(() => {
    const next = names.findIndex((_, index) => index > 0 && width.value < thresholds.value[names[index]!]!)
    return next < 0 ? names.length - 1 : next - 1
  })
  const mobileWidth = computed(() =>
    typeof mobileBreakpoint.value === 'number'
      ? mobileBreakpoint.value
      : (thresholds.value[mobileBreakpoint.value] ?? 0),
  )
  const at = (test: (size: number) => boolean) => computed(() => test(size.value))
  return reactive({
    xs: at((own) => own === 0),
    sm: at((own) => own === 1),
    md: at((own) => own === 2),
    lg: at((own) => own === 3),
    xl: at((own) => own === 4),
    xxl: at((own) => own === 5),
    smAndUp: at((own) => own >= 1),
    mdAndUp: at((own) => own >= 2),
    lgAndUp: at((own) => own >= 3),
    xlAndUp: at((own) => own >= 4),
    smAndDown: at((own) => own <= 1),
    mdAndDown: at((own) => own <= 2),
    lgAndDown: at((own) => own <= 3),
    xlAndDown: at((own) => own <= 4),
    name: computed(() => names[size.value]!),
    mobile: computed(() => width.value < mobileWidth.value),
    width,
    height,
    mobileBreakpoint,
    thresholds,
    platform: detectPlatform(),
    update,
    ssr: !hasWindow,
  })
}
