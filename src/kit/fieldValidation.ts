import { computed, reactive, toRef, type PropType, type Ref } from 'vue'
import { useValidation, type ValidateOn, type ValidationRule } from 'vuetify/lib/composables/validation.js'
import { optionalFlag } from './dialogProps'

const hideDetailsProp = { type: [Boolean, String] as PropType<boolean | 'auto'>, default: undefined }
const texts = [String, Array] as PropType<string | readonly string[]>

/** What every field of the kit takes for its rules and messages. */
export const validationProps = {
  rules: Array as PropType<readonly ValidationRule[]>,
  /** "input" (also when absent), "blur", "submit", "invalid-input", each also with "lazy" or "eager". */
  validateOn: String as PropType<ValidateOn>,
  error: optionalFlag,
  errorMessages: texts,
  maxErrors: [Number, String],
  messages: texts,
  hint: String,
  persistentHint: Boolean,
  hideDetails: hideDetailsProp,
  /** Absent: as the form around the field says. */
  disabled: optionalFlag,
  readonly: optionalFlag,
  name: String,
}

interface ValidatedProps {
  modelValue?: unknown
  rules?: readonly ValidationRule[]
  validateOn?: ValidateOn
  error?: boolean
  errorMessages?: string | readonly string[]
  maxErrors?: number | string
  disabled?: boolean
  readonly?: boolean
  name?: string
}

/**
 * Runs a field's rules and makes it known to the form around it. The widget set's own service, so that its fields and
 * the kit's answer to the same form.
 */
export function useFieldValidation(props: ValidatedProps, focused: Readonly<Ref<boolean>>) {
  const state = useValidation(
    reactive({
      modelValue: toRef(() => props.modelValue),
      rules: toRef(() => props.rules ?? []),
      validateOn: toRef(() => props.validateOn),
      error: toRef(() => !!props.error),
      errorMessages: toRef(() => props.errorMessages ?? []),
      maxErrors: toRef(() => props.maxErrors ?? 1),
      disabled: toRef(() => props.disabled ?? null),
      readonly: toRef(() => props.readonly ?? null),
      name: toRef(() => props.name),
      focused,
      label: undefined,
      validationValue: undefined,
      'onUpdate:modelValue': undefined,
    }),
    'zui-input',
  )
  return { ...state, hasError: computed(() => state.isValid.value === false) }
}

/** An empty text is no message. */
export const asMessages = (value: string | readonly string[] | undefined) =>
  typeof value === 'string' ? (value ? [value] : []) : [...(value ?? [])]
