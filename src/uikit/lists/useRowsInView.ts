import { computed, onMounted, onUpdated, shallowReactive, shallowRef, watchEffect, type Ref } from 'vue'
import { useEventListener, useResizeObserver } from '@vueuse/core'
import { takeTurn } from '../browser/turns'

/** A list of so many rows is drawn whole: it costs little time, and the browser's own search finds every row. */
const fewRows = 50
/** Drawn beyond the screen's edges, in px, so that scrolling meets no gap. */
const reserve = 300

/**
 * Which rows of a LongList are near the screen, and how much room the others take. It goes by where the list stands on the
 * screen, not by a scroll position: so it works in a page, in a dialog, and in a page that a dialog holds still.
 */
export function useRowsInView(
  list: Readonly<Ref<HTMLElement | null>>,
  keys: Readonly<Ref<string[]>>,
  guessedHeight: () => number,
) {
  const heights = shallowReactive(new Map<string, number>())
  /** Where each row begins; the last entry is where the list ends. */
  const offsets = computed(() => {
    const guess = guessedHeight()
    const known = new Map(heights) // one dependency in place of thousands
    const found = [0]
    keys.value.forEach((key, index) => found.push(found[index]! + (known.get(key) ?? guess)))
    return found
  })

  const screenTop = shallowRef(0)
  const screenHeight = shallowRef(0) // known before the first paint, so that opening is two short tasks
  function rowAt(offset: number) {
    const next = offsets.value.findIndex((start) => start > offset)
    return next < 0 ? keys.value.length - 1 : Math.max(0, next - 1)
  }
  const isPrinted = shallowRef(false)
  const isShort = computed(() => keys.value.length <= fewRows || isPrinted.value)
  const first = computed(() => (isShort.value ? 0 : rowAt(screenTop.value - reserve)))
  const wanted = computed(() => rowAt(isShort.value ? Infinity : screenTop.value + screenHeight.value + reserve))
  /** A new list grows row by row, and a phone hears taps in between; the room for all is there from the start. */
  const due = shallowRef(1)
  let isWaiting = false
  watchEffect(() => {
    if (wanted.value - first.value < due.value || isWaiting) return
    isWaiting = true // a second turn for the same row would come last, and take the later ones away again
    takeTurn(() => {
      isWaiting = false
      due.value++
    })
  })
  const last = computed(() => Math.min(wanted.value, first.value + due.value - 1))
  useEventListener('beforeprint', () => {
    isPrinted.value = true
    due.value = Infinity // paper waits for nothing
  })
  useEventListener('afterprint', () => (isPrinted.value = false))

  /** The row that had the focus last stays, with its neighbours: Tab goes on from it, a closing dialog returns to it. */
  const focusedKey = shallowRef<string>()
  const focused = computed(() => (focusedKey.value === undefined ? -1 : keys.value.indexOf(focusedKey.value)))

  const drawn = computed(() => {
    const near = Array.from({ length: last.value - first.value + 1 }, (_, step) => first.value + step)
    const kept = focused.value < 0 ? [] : [focused.value - 1, focused.value, focused.value + 1]
    const indexes = [...new Set([...near, ...kept])].filter((index) => index in keys.value).sort((a, b) => a - b)
    const room = (from: number, to: number) => `${offsets.value[to]! - offsets.value[from]!}px`
    return indexes.map((index, place) => ({
      index,
      style: {
        marginTop: room((indexes[place - 1] ?? -1) + 1, index),
        marginBottom: place === indexes.length - 1 ? room(index + 1, keys.value.length) : undefined,
      },
    }))
  })

  let isPlanned = false
  function measure() {
    isPlanned = false
    if (!list.value?.offsetHeight) return // hidden, or gone meanwhile
    screenTop.value = -list.value.getBoundingClientRect().top
    screenHeight.value = window.innerHeight
    // With its parts of a pixel: rounded, the room for a row that goes would move the page, and that would bring the row back.
    for (const row of list.value.children as Iterable<HTMLElement>)
      heights.set(row.dataset.key!, parseFloat(getComputedStyle(row).height))
  }
  function measureSoon() {
    if (!isPlanned) requestAnimationFrame(measure)
    isPlanned = true
  }
  onMounted(measureSoon)
  onUpdated(measureSoon)
  useEventListener(['scroll', 'resize'], measureSoon, { capture: true, passive: true })
  useResizeObserver(() => [list.value, document.body], measureSoon)

  return { drawn, focusedKey }
}
