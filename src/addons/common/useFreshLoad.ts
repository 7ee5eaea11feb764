import { reactive } from 'vue'

/**
 * For a screen that must not show what an earlier visit has left in the store. It loads at once; the result is made for
 * `<ListStates v-bind="states">`.
 */
export function useFreshLoad(load: () => Promise<unknown>) {
  const states = reactive({ loading: true, failed: false, onRetry: run })
  async function run() {
    Object.assign(states, { loading: true, failed: false })
    try {
      await load()
    } catch (error) {
      states.failed = true
      throw error
    } finally {
      states.loading = false
    }
  }
  void run()
  return states
}
