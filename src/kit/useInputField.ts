/*
 * Turns the props, attributes and validation of a text-like field into bindings that its component
 * spreads on the elements it draws. Attributes are divided between the frame (`rootAttrs`) and the
 * control (`controlAttrs`), while `frameProps` gathers the state for drawing the frame. The
 * component has to put its element into `control`, or clearing, clicking the frame and the exposed
 * `focus` and `blur` move no focus. `focused` is shared with the validation and also decides
 * whether a hint shows.
 */
import { computed, normalizeClass, shallowRef, useAttrs, useId, type PropType } from 'vue'
import { t } from '@/core/text/i18n'
import { useKitComponent } from './context'
import { fieldColorVariables } from './fieldColors'
import { asMessages, useFieldValidation, validationProps } from './fieldValidation'

export type FieldSize = 'xs' | 'sm' | 'md' | 'lg'
export type FieldState = 'default' | 'valid' | 'invalid'

/** What text fields and selects have in common. */
export const inputFieldProps = {
  ...validationProps,
  /** Absent: as `density` says. */
  size: String as PropType<FieldSize>,
  density: String as PropType<'default' | 'comfortable' | 'compact'>,
  /** For the theme's class function. */
  variant: String,
  color: String,
  baseColor: String,
  bgColor: String,
  rounded: { type: [Boolean, Number, String], default: undefined },
  state: String as PropType<FieldState>,
  clearable: Boolean,
  clearLabel: String,
  prefix: String,
  suffix: String,
  label: String,
  loading: Boolean,
}

interface FieldProps {
  modelValue?: unknown
  size?: FieldSize
  density?: string
  state?: FieldState
  hideDetails?: boolean | 'auto'
  messages?: string | readonly string[]
  hint?: string
  persistentHint?: boolean
  clearable?: boolean
  clearLabel?: string
  prefix?: string
  suffix?: string
  label?: string
  loading?: boolean
}
type Emit = ((event: 'update:modelValue', value: null) => void) & ((event: 'click:clear', click: MouseEvent) => void)

/**
 * Used when no size is given: 'compact' leads to 'md', 'comfortable' and 'default' to 'lg'. A
 * missing density is not the same as 'default'; it finds no entry and ends at 'md'.
 */
const sizes: Record<string, FieldSize> = { compact: 'md', comfortable: 'lg', default: 'lg' }

const popupAttributes = ['aria-haspopup', 'aria-controls', 'aria-describedby']
/**
 * Matches 'onClick' but not an attribute such as 'once', where a small letter follows.
 */
const isListener = (name: string) => /^on[^a-z]/.test(name)

/** State and behaviour of a text-like field; its component adds the control itself. */
export function useInputField<Control extends HTMLElement>(
  block: 'input' | 'select',
  props: FieldProps & Parameters<typeof useFieldValidation>[0],
  emit: Emit,
) {
  const attrs = useAttrs()
  const kit = useKitComponent(block, 'root', () => props)
  const control = shallowRef<Control>()
  const focused = shallowRef(false)
  const validation = useFieldValidation(props, focused)
  const id = useId()

  const size = computed<FieldSize>(() => kit.props.size ?? sizes[props.density ?? ''] ?? 'md')
  // An error outranks the `state` prop, so even a field marked 'valid' turns 'invalid'.
  const state = computed<FieldState>(() => (validation.hasError.value ? 'invalid' : (kit.props.state ?? 'default')))
  const hideDetails = computed(() => kit.props.hideDetails ?? false)
  // One source at a time: errors first, then the hint, then `messages`. With both a hint and
  // messages, focusing swaps the messages for the hint and leaving brings them back, unless the
  // hint is persistent.
  const messages = computed(() => {
    if (validation.hasError.value) return validation.errorMessages.value
    return props.hint && (props.persistentHint || focused.value) ? [props.hint] : asMessages(props.messages)
  })
  // 0 and false count as filled; only null, undefined and the empty string are empty.
  const dirty = computed(() => props.modelValue != null && props.modelValue !== '')
  const active = computed(() => focused.value || dirty.value)

  /** The field opens a menu or something like it: the press may land anywhere in its frame. */
  const isAnchor = computed(() => popupAttributes.some((name) => attrs[name] !== undefined))
  // For an anchor the listeners move to the root, so that a press anywhere in the frame reaches
  // them. Other fields keep them on the control.
  const isForRoot = (name: string) =>
    name === 'class' || name === 'style' || name.startsWith('data-') || (isAnchor.value && isListener(name))
  // Both halves use the same test, so an attribute lands on exactly one of the two elements.
  const split = (forRoot: boolean) =>
    Object.fromEntries(Object.entries(attrs).filter(([name]) => isForRoot(name) === forRoot))

  // Classes are flattened to one string first, since a theme may nest them. Only the exact name
  // 'zui-input' drops out; longer names that begin with it stay. The caller's style comes last and
  // wins over the colour variables.
  const rootAttrs = computed(() => {
    const { class: own, style, ...rest } = split(true)
    const themed = normalizeClass(kit.class)
      .split(' ')
      .filter((name) => name !== 'zui-input')
    return { ...rest, class: [themed, own], style: [fieldColorVariables(props), style] }
  })
  const messagesId = `${id}-messages`
  // False keeps the place for messages even while it is empty, 'auto' shows it only when there are
  // some, and true leaves it out.
  const hasDetails = computed(
    () => hideDetails.value === false || (hideDetails.value === 'auto' && !!messages.value.length),
  )
  // The caller's attributes follow the defaults, so a given `role` replaces 'combobox'. The id
  // comes last to make sure there is one, and `controlId` hands the same value to the frame.
  const controlAttrs = computed(() => ({
    // What opens something stays a control of its own for a screen reader, with the state of what it opens.
    ...('aria-expanded' in attrs && { role: 'combobox' }),
    'aria-invalid': state.value === 'invalid' ? ('true' as const) : undefined,
    'aria-describedby': hasDetails.value && messages.value.length ? messagesId : undefined,
    ...split(false),
    id: (attrs.id as string | undefined) ?? id,
  }))
  const controlId = computed(() => controlAttrs.value.id)

  // Clearing gives null and not an empty string. The new value goes out before 'click:clear', so a
  // listener of the latter runs after the update was announced; then the focus returns from the
  // button to the control.
  function onClear(event: MouseEvent) {
    emit('update:modelValue', null)
    emit('click:clear', event)
    control.value?.focus()
  }
  function onFieldClick(event: MouseEvent) {
    const target = event.target as Element
    if (target === control.value || validation.isDisabled.value) return
    // `closest` starts at the target and climbs, so a press on an icon inside a button belongs to
    // the button and doesn't pull the focus away.
    if (target.closest('button, a, input, textarea, select, [tabindex]')) return
    event.preventDefault()
    control.value?.focus()
  }

  const frameProps = computed(() => ({
    size: size.value,
    state: state.value,
    focused: focused.value,
    disabled: validation.isDisabled.value,
    readonly: validation.isReadonly.value,
    dirty: dirty.value,
    active: active.value,
    messages: messages.value,
    hideDetails: hideDetails.value,
    clearable: props.clearable,
    clearLabel: props.clearLabel ?? t('Очистить'),
    prefix: props.prefix,
    suffix: props.suffix,
    label: props.label,
    loading: props.loading,
    controlId: controlId.value,
    messagesId,
  }))
  const { isValid, errorMessages, validate, reset, resetValidation } = validation
  const exposed = {
    control,
    // Looks the element up at call time, so a call before mounting does nothing.
    focus: () => control.value?.focus(),
    blur: () => control.value?.blur(),
    validate,
    reset,
    resetValidation,
    isValid,
    errorMessages,
  }
  return {
    control,
    focused,
    validation,
    size,
    state,
    isAnchor,
    rootAttrs,
    controlAttrs,
    frameProps,
    onClear,
    onFieldClick,
    exposed,
  }
}
