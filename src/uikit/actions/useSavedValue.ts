import { computed, reactive, shallowRef } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'

/**
 * The model of a switch or select that saves at once. It shows the customer's choice while that is being saved and otherwise
 * what the store says, so a refused choice goes back. Of the choices made during a save only the last is sent, after it.
 *
 *     const version = useSavedValue(() => props.domain.php_version, (php_version) => store.editPhp(id, { php_version }))
 *     <v-select v-model="version.value" :loading="version.isSaving" />
 */
export function useSavedValue<Value>(stored: () => Value, save: (wanted: Value) => Promise<unknown>) {
  const choice = shallowRef<{ wanted: Value }>()

  async function saveChoices() {
    while (choice.value) {
      const sent = choice.value
      await save(sent.wanted).catch((error: unknown) => {
        // Also after an account switch, where the next choice would reach the wrong account.
        choice.value = undefined
        GlobalErrorHandler.handleError(error)
      })
      if (choice.value === sent) choice.value = undefined
    }
  }

  const value = computed({
    get: () => (choice.value ? choice.value.wanted : stored()),
    set(wanted) {
      if (wanted === value.value) return
      const isSaving = choice.value !== undefined
      choice.value = { wanted }
      if (!isSaving) void saveChoices()
    },
  })
  return reactive({ value, isSaving: computed(() => choice.value !== undefined) }) as {
    value: Value
    readonly isSaving: boolean
  }
}
