import { hasInjectionContext, ref } from 'vue'
import { useDialogFrame } from '../dialogs/dialogFrame'

/**
 * A flag for an action that must not run twice: `const { isRunning, run } = useRunning()`, then `run(() => save())`.
 * The dialog that it is used in can't be closed meanwhile.
 */
export function useRunning() {
  const dialog = hasInjectionContext() ? useDialogFrame() : undefined
  const isRunning = ref(false)
  async function run<T>(action: () => Promise<T>): Promise<T | undefined> {
    if (isRunning.value) return undefined
    isRunning.value = true // before the first await: a second click comes earlier than any reply
    const release = dialog?.hold()
    try {
      return await action()
    } finally {
      isRunning.value = false
      release?.()
    }
  }
  return { isRunning, run }
}
