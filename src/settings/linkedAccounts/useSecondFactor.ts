import { reactive, ref } from 'vue'
import { isRefusal } from '@/core/errors/refusals'

const asksForCode = (error: unknown) => isRefusal(error) && String(error.code).startsWith('CODE_REQUIRED_')

/** The one-time code of another account: there is a field for it only once the back end has asked. */
export function useSecondFactor() {
  const code = ref('')
  const isAsked = ref(false)
  return reactive({
    code,
    isAsked,
    /** Takes the refusal that asks for the code, and throws any other failure on. */
    askOrThrow(error: unknown) {
      if (!asksForCode(error)) throw error
      isAsked.value = true
    },
    reset() {
      code.value = ''
      isAsked.value = false
    },
  })
}
