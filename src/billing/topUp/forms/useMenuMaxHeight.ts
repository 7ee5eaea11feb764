import { useEventListener } from '@vueuse/core'
import { ref, watch, type ComponentPublicInstance, type Ref } from 'vue'

const margin = 16

/** How high a field's list may be: a phone's keyboard covers part of the window, which the widget knows nothing of. */
export function useMenuMaxHeight(field: Readonly<Ref<ComponentPublicInstance | null>>, usualHeight: number) {
  const isOpen = ref(false)
  const maxHeight = ref(usualHeight)

  function measure() {
    const box = isOpen.value ? (field.value?.$el as Element | undefined)?.getBoundingClientRect() : undefined
    const { height = window.innerHeight, offsetTop = 0 } = window.visualViewport ?? {}
    const room = box && box.bottom > 0 ? Math.max(box.top - offsetTop, offsetTop + height - box.bottom) - margin : 0
    maxHeight.value = room > 0 ? Math.min(room, usualHeight) : usualHeight
  }
  watch(isOpen, measure)
  useEventListener(window, ['resize', 'scroll'], measure, { capture: true, passive: true })
  useEventListener(window.visualViewport, ['resize', 'scroll'], measure, { passive: true })

  return { isOpen, maxHeight }
}
