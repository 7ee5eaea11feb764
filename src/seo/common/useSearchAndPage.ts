import { watchDebounced } from '@vueuse/core'
import { ref, watch } from 'vue'

/**
 * Search text and page of a list that the back end cuts. `query` is what the field holds, `text` what is asked for once the
 * typing has paused. Another text, or a change in one of `choices`, leads back to the first page.
 */
export function useSearchAndPage(...choices: (() => unknown)[]) {
  const query = ref<string | null>('')
  const text = ref('')
  const page = ref(1)

  watchDebounced(query, () => (text.value = query.value?.trim() ?? ''), { debounce: 500 })
  // Synchronous, or the new choice would be asked for with the old page's number.
  watch([text, ...choices], () => (page.value = 1), { flush: 'sync' })

  return { query, text, page, clearSearch: () => void (query.value = text.value = '') }
}
