/*
 * Holds the props of checkboxes, radios and switches and works out whether one is checked.
 * `useSelection` settles on one value to work with: that of the surrounding group if one is
 * injected, otherwise the control's own. `isChecked` reads this value, single or list, as a
 * boolean, and a write to it turns the boolean back into a new value at the same place.
 */
import { computed, inject, type InjectionKey, type PropType, type Ref } from 'vue'
import { optionalFlag } from './dialogProps'
import { useGivenValue } from './givenValue'
import type { RippleValue } from './ripple'
import { asList, deepEqual } from './styles'

/**
 * Without `default: undefined`, Vue would turn an absent `ripple` into `false`, and absent could
 * not be told from switched off.
 */
export const selectionControlProps = {
  color: String,
  disabled: optionalFlag,
  error: optionalFlag,
  id: String,
  inline: optionalFlag,
  falseIcon: String,
  trueIcon: String,
  ripple: { type: [Boolean, Object] as PropType<RippleValue>, default: undefined },
  /** The value is a list of the checked values; absent: when it is one. */
  multiple: optionalFlag,
  name: String,
  readonly: optionalFlag,
  modelValue: { type: null, default: undefined },
  type: String as PropType<'checkbox' | 'radio' | 'switch'>,
  valueComparator: Function as PropType<(a: unknown, b: unknown) => boolean>,
  density: String as PropType<'default' | 'comfortable' | 'compact'>,
  label: String,
  baseColor: String,
  trueValue: { type: null, default: undefined },
  falseValue: { type: null, default: undefined },
  value: { type: null, default: undefined },
}
export const selectionControlPropNames = Object.keys(selectionControlProps)

interface SelectionProps {
  modelValue?: unknown
  trueValue?: unknown
  falseValue?: unknown
  value?: unknown
  multiple?: boolean
  readonly?: boolean
  valueComparator?: (a: unknown, b: unknown) => boolean
}

/** What a group of checkboxes or radios shares with them. */
interface SelectionGroup {
  defaults: Record<string, unknown>
  modelValue: Ref<unknown>
  onForceUpdate(callback: () => void): void
}
/**
 * `Symbol.for` gives the same key to every copy of this module, so a control also finds a group
 * provided by another copy.
 */
const selectionGroupKey = Symbol.for('zui:selection-control-group') as InjectionKey<SelectionGroup>

/** Whether a control is checked, and what checking it makes of the value. */
export function useSelection(props: SelectionProps, emit: (event: 'update:modelValue', value: unknown) => void) {
  const group = inject(selectionGroupKey, undefined)
  // A control's own `false` wins over the group; just `undefined` and `null` fall back to the
  // group's defaults.
  const resolve = <Name extends string & keyof Props, Props extends object>(own: Props, name: Name) =>
    (own[name] ?? group?.defaults[name]) as Props[Name]

  const own = useGivenValue<unknown>(
    () => props.modelValue,
    (value) => emit('update:modelValue', value),
  )
  const model = group?.modelValue ?? own
  const checkedValue = computed<unknown>(() => props.trueValue ?? props.value ?? true)
  // A comparator gets the model's value first and the control's second.
  const matches = (value: unknown) => (resolve(props, 'valueComparator') ?? deepEqual)(value, checkedValue.value)
  const isMultiple = computed(() => resolve(props, 'multiple') ?? Array.isArray(model.value))

  const isChecked = computed({
    get: () => (isMultiple.value ? asList(model.value).some(matches) : matches(model.value)),
    set(checked) {
      if (resolve(props, 'readonly')) return
      const single = checked ? checkedValue.value : (props.falseValue ?? false)
      const others = () => asList(model.value).filter((value) => !matches(value))
      // A list is replaced, not changed in place: from [1, 2], checking 3 gives [1, 2, 3] and
      // unchecking 2 gives [1]. `falseValue` plays a part for single values only.
      model.value = !isMultiple.value ? single : checked ? [...asList(model.value), single] : others()
    },
  })
  return { group, resolve, isChecked, checkedValue }
}
