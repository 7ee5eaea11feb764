import { computed, onScopeDispose, shallowRef, watch, type Ref } from 'vue'

interface ActivatorOptions {
  open: Ref<boolean>
  isMenu: boolean
  contentId: () => string
  /** The content's role. */
  role: () => string
  openOnClick: () => boolean
  openOnHover: () => boolean
  openOnFocus: () => boolean
  openDelay: () => number
  closeDelay: () => number
  /** Attributes and listeners that the caller adds. */
  extra: () => Record<string, unknown>
  /** An activator outside of the component. */
  external: () => HTMLElement | undefined
  onKeydown(event: KeyboardEvent): void
  /** Opened by keyboard: the focus goes inside. */
  onKeyboardOpen(): void
}

type Listeners = Record<string, (event: never) => void>

/** What opens and closes a popover: the element beside which it floats. */
export function useActivator(options: ActivatorOptions) {
  const { open } = options
  const element = shallowRef<HTMLElement>()

  let timer: ReturnType<typeof setTimeout> | undefined
  const set = (value: boolean, delay = 0) => {
    clearTimeout(timer)
    if (delay) timer = setTimeout(() => (open.value = value), delay)
    else open.value = value
  }
  onScopeDispose(() => clearTimeout(timer))
  const enter = () => set(true, options.openDelay())
  const leave = () => set(false, options.closeDelay())

  const listeners = computed<Listeners>(() => ({
    ...(options.openOnClick() && {
      onClick(event: MouseEvent) {
        const opens = !open.value // a parent that binds the state changes it later
        set(opens)
        if (opens && event.detail === 0) options.onKeyboardOpen()
      },
    }),
    ...(options.openOnHover() && {
      // A finger does not hover: its tap opens, unless it is meant for a button.
      onPointerenter: (event: PointerEvent) => event.pointerType !== 'touch' && enter(),
      onPointerleave: (event: PointerEvent) => event.pointerType !== 'touch' && leave(),
      // A finger can't hover: a tap opens and closes, unless presses have another meaning here.
      ...(!options.openOnClick() && {
        onPointerup: (event: PointerEvent) => event.pointerType === 'touch' && set(!open.value),
      }),
    }),
    ...(options.openOnFocus() && {
      // A press focuses too, and is no reason to explain the button that it uses.
      onFocus: (event: FocusEvent) => (event.currentTarget as Element).matches(':focus-visible') && set(true),
      onBlur: () => set(false),
    }),
  }))
  const attributes = computed<Record<string, string | undefined>>(() =>
    options.isMenu
      ? {
          'aria-haspopup': options.role(),
          'aria-expanded': String(open.value),
          'aria-controls': open.value ? options.contentId() : undefined,
        }
      : { 'aria-describedby': open.value ? options.contentId() : undefined },
  )

  /** For `v-bind` on the element in the slot "activator". */
  const slotProps = computed(() => ({
    ...attributes.value,
    ...listeners.value,
    ...(options.isMenu && { onKeydown: options.onKeydown }),
    ...options.extra(),
    ref(instance: unknown) {
      const target = (instance as { $el?: HTMLElement } | null)?.$el ?? (instance as HTMLElement | null)
      if (target && !options.external()) element.value = target
    },
  }))

  /** Gives an element outside of the component the same listeners and attributes. */
  function bindExternalActivator(target: HTMLElement) {
    element.value = target
    const bound = Object.entries({ ...listeners.value, ...(options.isMenu && { onKeydown: options.onKeydown }) }).map(
      ([name, listener]) => [name.slice(2).toLowerCase(), listener as EventListener] as const,
    )
    bound.forEach(([name, listener]) => target.addEventListener(name, listener))
    const stop = watch(
      attributes,
      (values) => {
        for (const [name, value] of Object.entries(values))
          if (value === undefined) target.removeAttribute(name)
          else target.setAttribute(name, value)
      },
      { immediate: true },
    )
    return () => {
      stop()
      bound.forEach(([name, listener]) => target.removeEventListener(name, listener))
      Object.keys(attributes.value).forEach((name) => target.removeAttribute(name))
    }
  }
  watch(
    [options.external, listeners],
    ([target], _, onCleanup) => {
      if (target) onCleanup(bindExternalActivator(target))
    },
    { immediate: true },
  )

  return { element, slotProps, enter, leave }
}
