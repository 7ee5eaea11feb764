import { ref } from 'vue'

/** A flag for an action that must not run twice: `const { isRunning, run } = useRunning()`, then `run(() => save())`. */
export function useRunning() {
  const isRunning = ref(false)
  async function run<T>(action: () => Promise<T>): Promise<T | undefined> {
    if (isRunning.value) return undefined
    isRunning.value = true // before the first await: a second click comes earlier than any reply
    try {
      return await action()
    } finally {
      isRunning.value = false
    }
  }
  return { isRunning, run }
}
