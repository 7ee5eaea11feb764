import { onMounted, onUnmounted, ref } from 'vue'
import { native } from '@/core/native/native'

const typed = new Set(['text', 'search', 'email', 'number', 'tel', 'url', 'password'])

/** Whether a focus on this element brings up the on-screen keyboard. */
function opensKeyboard(element: EventTarget | null) {
  if (element instanceof HTMLTextAreaElement) return !element.readOnly && !element.disabled
  if (!(element instanceof HTMLInputElement) || element.readOnly || element.disabled) return false
  return element.inputMode !== 'none' && typed.has(element.getAttribute('type')?.toLowerCase() || 'text')
}

/** True while the on-screen keyboard of an Android phone covers the foot of the page. */
export function useKeyboardOpen() {
  const isOpen = ref(false)
  const phone = native()
  if (phone?.platform !== 'android') return isOpen

  let hasRisen = false
  const note = (isUp: boolean) => (isOpen.value = hasRisen = isUp)
  // The focus comes before the keyboard has risen, so the bar is gone in time. Beside a keyboard of its own none rises.
  const onFocus = ({ target }: FocusEvent) => {
    if (!opensKeyboard(target)) return
    isOpen.value = true
    setTimeout(() => (isOpen.value = hasRisen), 1000)
  }
  let releases: (() => void)[] = []
  onMounted(() => {
    document.addEventListener('focusin', onFocus)
    releases = [
      () => document.removeEventListener('focusin', onFocus),
      phone.keyboard.onShow(() => note(true)),
      phone.keyboard.onHide(() => note(false)),
    ]
  })
  onUnmounted(() => releases.forEach((release) => release()))
  return isOpen
}
