import { ref, watch } from 'vue'
import { useDeviceType } from '../browser/devices'

/**
 * A field with a menu leaves phones no room for both: the first tap shows the menu alone, the second one brings the keyboard
 * on the screen. A real keyboard types from the start.
 */
export function useKeyboardOnSecondTap(hasMenu: () => boolean) {
  const { isPortableDevice } = useDeviceType()
  const mode = ref<'none' | 'text'>()
  let moving = false
  const hide = () => void (mode.value = isPortableDevice && hasMenu() ? 'none' : 'text')
  watch(hasMenu, hide, { immediate: true })

  function show(input: EventTarget | null) {
    if (mode.value === 'text' || !(input instanceof HTMLInputElement)) return
    mode.value = 'text'
    // The keyboard comes with the focus only, and only while the tap is being answered.
    input.inputMode = 'text'
    moving = true
    input.blur()
    input.focus()
    moving = false
  }
  /** `isMoving`: the focus leaves the field only to come back at once. */
  return { mode, show, hide, isMoving: () => moving }
}
