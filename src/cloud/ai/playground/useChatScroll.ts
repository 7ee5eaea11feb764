import { useResizeObserver } from '@vueuse/core'
import { nextTick, onActivated, watch, type Ref } from 'vue'

const STICK_THRESHOLD = 48
const TOP_THRESHOLD = 200

/**
 * Keeps the end of the chat in view until the reader scrolls up, and what they read in its place when older messages
 * come in front. `content` is the one child of the element that scrolls.
 */
export function useChatScroll(
  content: Readonly<Ref<HTMLElement | null>>,
  firstKey: () => string | undefined,
  onTop: () => void,
) {
  const viewport = () => content.value?.parentElement
  let isStuck = true
  let lastOffset = 0

  function scrollTo(element: HTMLElement, offset: number) {
    element.scrollTop = offset
    lastOffset = element.scrollTop
  }
  function follow() {
    const element = viewport()
    if (element && isStuck) scrollTo(element, element.scrollHeight)
  }
  // By size, not by text: Markdown may be drawn later, and a growing prompt takes room away.
  useResizeObserver(() => [content.value, viewport()], follow)
  onActivated(() => {
    isStuck = true
    follow()
  })

  watch(firstKey, async () => {
    const element = viewport()
    if (!element || isStuck) return
    const { top } = element.getBoundingClientRect()
    const messages = [...element.querySelectorAll('[data-message-id]')]
    const anchor = messages.find((message) => message.getBoundingClientRect().bottom > top)
    if (!anchor) return
    const before = anchor.getBoundingClientRect().top
    await nextTick()
    scrollTo(element, element.scrollTop + anchor.getBoundingClientRect().top - before)
  })

  return function onScroll() {
    const { scrollTop, scrollHeight, clientHeight } = viewport()!
    const distance = scrollHeight - scrollTop - clientHeight
    // The least step upwards frees the view: a slow wheel would otherwise never get away from a growing answer.
    if (scrollTop < lastOffset) isStuck = distance < 2
    else if (distance < STICK_THRESHOLD) isStuck = true
    if (scrollTop < lastOffset && scrollTop < TOP_THRESHOLD) onTop()
    lastOffset = scrollTop
  }
}
