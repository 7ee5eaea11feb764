import { nextTick, onMounted, type Ref } from 'vue'

/** A screen or step that takes another's place starts at its top, for the eye and for the keyboard. */
export function useScreenStart(screen: Readonly<Ref<HTMLElement | null>>) {
  async function showStart() {
    await nextTick()
    if (!screen.value?.isConnected) return
    window.scrollTo({ top: 0 })
    screen.value.focus({ preventScroll: true })
  }
  onMounted(showStart)
  return showStart
}
