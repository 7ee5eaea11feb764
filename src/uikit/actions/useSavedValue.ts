import { computed, reactive, shallowRef } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { useRunning } from './useRunning'

/**
 * The model of a switch or select that saves at once. It shows the customer's choice while that is being saved and otherwise
 * what the store says, so a refused choice goes back. Of the choices made during a save only the last is sent, after it.
 *
 *     const sms = useSavedValue(() => store.settings.data.sms, (sms) => store.editSettings({ sms }))
 *     <v-switch v-model="sms.value" :loading="sms.isSaving" />
 *
 * A select takes it as `ActionSelect`. `ActionSwitch` is the switch that moves only after the answer.
 */
export function useSavedValue<Value>(stored: () => Value, save: (wanted: Value) => Promise<unknown>) {
  const { isRunning, run } = useRunning()
  const choice = shallowRef<{ wanted: Value }>()

  async function saveChoices() {
    while (choice.value) {
      const sent = choice.value
      await save(sent.wanted).catch((error: unknown) => {
        // Choices made meanwhile are dropped too: after an account switch they would reach the wrong account.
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
      choice.value = { wanted }
      void run(saveChoices)
    },
  })
  return reactive({ value, isSaving: isRunning }) as {
    value: Value
    readonly isSaving: boolean
  }
}
