import { onActivated, onDeactivated, onMounted, ref, watch } from 'vue'

/** A kept-alive page loads each time it is shown, and whenever one of `sources` changes meanwhile. */
export function useWhileShown(load: () => unknown, ...sources: (() => unknown)[]) {
  const isShown = ref(false)
  onMounted(() => (isShown.value = true))
  onActivated(() => (isShown.value = true))
  onDeactivated(() => (isShown.value = false))
  watch([isShown, ...sources], () => isShown.value && load())
}
