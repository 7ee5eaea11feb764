import { reactive, type Ref } from 'vue'

/**
 * What is wrong with a text field: said when the field is left or the form is sent, taken back when the customer returns to it
 * or changes its text.
 *
 *     const login = useFieldCheck(text, validateLogin)
 *     <v-text-field v-model="text" v-bind="login.field" />
 *     if (!login.check()) return
 *     login.complain(t('Запись с таким логином уже создана')) // what only the back end knows
 */
export function useFieldCheck(text: Ref<string>, judge: (text: string) => true | string) {
  const complain = (message: string) =>
    void Object.assign(field, { errorMessages: message, 'aria-invalid': Boolean(message) })

  function check() {
    const result = judge(text.value)
    complain(result === true ? '' : result)
    return result === true
  }

  const field = reactive({
    errorMessages: '',
    'aria-invalid': false,
    onFocus: () => complain(''),
    'onUpdate:modelValue': () => complain(''),
    onBlur() {
      if (!text.value) return // passed on the way to something else
      // A message moves what stands below, and the click that left the field would miss its target.
      if (document.querySelector(':active')) window.addEventListener('mouseup', () => setTimeout(check), { once: true })
      else check()
    },
  })
  return { field, check, complain }
}
