import { shallowRef } from 'vue'
import { validationProps } from './fieldValidation'

const size = [Number, String]
/** For every input that stands in `ZrControlInput`. */
export const controlInputProps = {
  ...validationProps,
  id: String,
  appendIcon: String,
  prependIcon: String,
  centerAffix: { type: Boolean, default: true },
  focused: Boolean,
  maxWidth: size,
  minWidth: size,
  width: size,
}
export const controlInputPropNames = Object.keys(controlInputProps)

/** What the control frame tells its slots. */
export interface ControlScope {
  id: string
  messagesId: string | undefined
  isDisabled: boolean
  isReadonly: boolean
  isValid: boolean | null
}

/** Those of the named props that were given. */
export const pickDefinedProps = (props: Record<string, unknown>, names: readonly string[]) =>
  Object.fromEntries(names.filter((name) => props[name] !== undefined).map((name) => [name, props[name]]))

export function useFocusState(emit: (event: 'update:focused', focused: boolean) => void) {
  const isFocused = shallowRef(false)
  const set = (focused: boolean) => {
    isFocused.value = focused
    emit('update:focused', focused)
  }
  return { isFocused, focus: () => set(true), blur: () => set(false) }
}
