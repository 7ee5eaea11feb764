import { computed, onMounted, onUnmounted, ref, watch, type Ref } from 'vue'
import { useDisplay } from 'vuetify'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { fitInto, initialRect, modeOf, modes, moveTo, type Mode, type Rect } from './geometry'

const cookie = 'terminal-attributes'
const rememberedDays = 30
/** After the last change of the size, in ms. */
const settling = 1_250

/** The window's place and size: dragged, resized, docked; remembered in this browser. */
export function useTerminalRect(element: Ref<HTMLElement | null>, isShown: Ref<boolean>) {
  const { mdAndUp, width, height } = useDisplay()
  const viewport = () => ({ width: width.value, height: height.value })

  const rect = ref<Rect>(initialRect(viewport(), {}, mdAndUp.value))
  const mode = computed(() => modeOf(rect.value, viewport()))
  const setMode = (next: Mode) => (rect.value = modes[next](viewport()))

  let isRestored = false
  onMounted(async () => {
    const stored = await readCookie<Partial<Rect> | ''>(cookie)
    rect.value = initialRect(viewport(), stored || {}, mdAndUp.value)
    fit()
    isRestored = true
  })

  function fit() {
    rect.value = mdAndUp.value ? fitInto(rect.value, viewport()) : modes.full(viewport())
  }
  watch([width, height, isShown], fit)
  watch(
    () => JSON.stringify(rect.value),
    () => {
      if (isRestored && mdAndUp.value) void writeCookie(cookie, rect.value, rememberedDays)
    },
  )

  // The customer pulls the corner: the browser does the rest, and tells the size.
  let timer: ReturnType<typeof setTimeout> | undefined
  const observer = new ResizeObserver(([entry]) => {
    const { offsetWidth, offsetHeight } = entry!.target as HTMLElement
    if (!offsetWidth || !offsetHeight) return // hidden
    clearTimeout(timer)
    timer = setTimeout(() => {
      const { left, top } = rect.value
      rect.value = {
        left,
        top,
        width: Math.min(offsetWidth, width.value - left),
        height: Math.min(offsetHeight, height.value - top),
      }
    }, settling)
  })
  watch(element, (now, before) => {
    if (before) observer.unobserve(before)
    if (now) observer.observe(now)
  })
  onUnmounted(() => {
    observer.disconnect()
    clearTimeout(timer)
  })

  const isMoving = ref(false)
  /** For `pointerdown` on the title bar. */
  function startMoving(event: PointerEvent) {
    if (event.button !== 0 || !mdAndUp.value || (event.target as Element).closest('button')) return
    const bar = event.currentTarget as HTMLElement
    const { left, top } = rect.value
    const move = ({ clientX, clientY }: PointerEvent) =>
      (rect.value = moveTo(rect.value, left + clientX - event.clientX, top + clientY - event.clientY, viewport()))
    bar.setPointerCapture(event.pointerId)
    isMoving.value = true
    bar.addEventListener('pointermove', move)
    const end = () => {
      bar.removeEventListener('pointermove', move)
      isMoving.value = false
    }
    bar.addEventListener('lostpointercapture', end, { once: true })
  }

  return { rect, mode, setMode, isMoving, startMoving }
}
