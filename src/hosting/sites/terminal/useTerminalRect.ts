import { computed, onMounted, ref, watch, type Ref } from 'vue'
import { useDisplay } from 'vuetify'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { fitInto, initialRect, modeOf, modes, moveTo, resizeTo, type Mode, type Rect } from './geometry'

const cookie = 'terminal-attributes'
const rememberedDays = 30

/** The window's place and size: dragged, resized, docked; remembered in this browser. */
export function useTerminalRect(isShown: Ref<boolean>) {
  const { mdAndUp, width, height } = useDisplay()
  const viewport = () => ({ width: width.value, height: height.value })

  const rect = ref<Rect>(initialRect(viewport(), {}, mdAndUp.value))
  const mode = computed(() => modeOf(rect.value, viewport()))
  const setMode = (next: Mode) => (rect.value = modes[next](viewport()))

  let remembered: Partial<Rect> = {}
  let isRestored = false
  onMounted(async () => {
    remembered = (await readCookie<Partial<Rect>>(cookie)) || {}
    rect.value = initialRect(viewport(), remembered, mdAndUp.value)
    fit()
    isRestored = true
  })

  let isPage = !mdAndUp.value
  function fit() {
    // A phone that is turned has a wide screen, on which the page's old width would be half a window.
    const place = isPage ? initialRect(viewport(), remembered) : rect.value
    rect.value = mdAndUp.value ? fitInto(place, viewport()) : modes.full(viewport())
    isPage = !mdAndUp.value
  }
  watch([width, height, isShown], fit)
  watch(
    () => JSON.stringify(rect.value),
    () => {
      if (!isRestored || !mdAndUp.value) return
      remembered = rect.value
      void writeCookie(cookie, rect.value, rememberedDays)
    },
  )

  /** The pointer moves or resizes the window until it is let go. */
  const isMoving = ref(false)
  function follow(event: PointerEvent, change: (start: Rect, right: number, down: number) => Rect) {
    if (event.button !== 0 || !mdAndUp.value) return
    const handle = event.currentTarget as HTMLElement
    const start = rect.value
    const move = ({ clientX, clientY }: PointerEvent) =>
      (rect.value = change(start, clientX - event.clientX, clientY - event.clientY))
    handle.setPointerCapture(event.pointerId)
    isMoving.value = true
    handle.addEventListener('pointermove', move)
    const end = () => {
      handle.removeEventListener('pointermove', move)
      isMoving.value = false
    }
    handle.addEventListener('lostpointercapture', end, { once: true })
  }
  /** Moves the window, from `pointerdown` on the title bar. */
  function startMoving(event: PointerEvent) {
    if ((event.target as Element).closest('button')) return
    follow(event, (start, right, down) => moveTo(start, start.left + right, start.top + down, viewport()))
  }
  /** Resizes the window, from `pointerdown` on its lower right corner. */
  const startResizing = (event: PointerEvent) =>
    follow(event, (start, right, down) => resizeTo(start, start.width + right, start.height + down, viewport()))

  return { rect, mode, setMode, isMoving, startMoving, startResizing }
}
