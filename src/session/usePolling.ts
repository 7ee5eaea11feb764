import { computed, markRaw, onActivated, onBeforeUnmount, onDeactivated, onMounted, ref, watch } from 'vue'
import { createPolling, type Polling, type PollingOptions } from '@/core/async/polling'
import { onCustomerLeft } from './topicStore'

/**
 * Polls while the screen is shown and `when` holds; nobody has to start or stop it. It rests while the screen is kept alive
 * in the background, and ends with the screen, on sign-out and on an account switch.
 *
 *     usePolling({ ask: () => store.jobs.load(), interval: 5000, waitsFirst: true, when: () => store.hasRunningJob })
 *     usePolling({
 *       ask: (options) => store.readOutput(props.id, options),
 *       apply: ({ lines }) => output.value.push(...lines),
 *       until: ({ isOver }) => isOver,
 *       interval: 2000,
 *     })
 */
export function usePolling<Reply>(options: PollingOptions<Reply> & { when?: () => boolean }): Polling {
  const polling = createPolling(options)
  const isShown = ref(false)
  const isDue = computed(() => isShown.value && (options.when?.() ?? true))

  function hide() {
    isShown.value = false
    polling.stop()
  }
  onMounted(() => (isShown.value = true))
  onActivated(() => (isShown.value = true))
  onDeactivated(hide)
  onBeforeUnmount(hide)
  onBeforeUnmount(onCustomerLeft(polling.stop))
  watch(isDue, (due) => (due ? polling.start() : polling.stop()))

  return markRaw({
    get isActive() {
      return polling.isActive
    },
    // Called after an `await`, it may find its screen gone.
    start: async () => (isDue.value ? polling.start() : undefined),
    stop: polling.stop,
  })
}
