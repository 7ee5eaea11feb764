/** One field of a `useForm`: what is wrong with it, and when that is said. */
import { shallowRef, type VNode } from 'vue'
import { t } from '@/core/text/i18n'
import { focusSoon } from '../actions/formSurroundings'

/** Gives true, or the message to show under the field; false marks the field without a message. */
export type Rule = (value: never) => boolean | string

/**
 * When a field is judged besides on sending. "leave": once it is changed and left. "blur": whenever it is left, also
 * untouched, which takes a refusal back too. "input": on every change. "submit": never.
 */
export type Moment = 'leave' | 'blur' | 'input' | 'submit'

const controls = ':is(input, textarea, select):not([type="hidden"], :disabled)'

/** A message moves what stands below, and the click that left the field would miss its target. */
function afterClick(action: () => void) {
  if (document.querySelector(':active')) window.addEventListener('mouseup', () => setTimeout(action), { once: true })
  else action()
}

/** Whether it can be seen whole, clear of the bars that stick to the screen's edges. */
function isInView(element: Element) {
  const bars = 100
  const { top, bottom } = element.getBoundingClientRect()
  return top >= bars && bottom <= window.innerHeight - bars
}

/** A widget may be given another name: the field of its former name is then no longer on the page. */
const owners = new WeakMap<object, FormField>()

export class FormField {
  rules: readonly Rule[] = []
  moment: Moment = 'leave'
  /** Changed by the customer since the form was last sent. A field that is only passed on the way is left in peace. */
  isEdited = false
  /** Empty for a fault without words. */
  readonly message = shallowRef<string>()
  /** How many characters it takes. A text that was longer from the beginning may be corrected, but not grow. */
  private room = Infinity
  private given: unknown
  /** The widget as it was drawn last: it tells the value and the place. */
  private widget: VNode | undefined

  /** The same functions for every render, or each key stroke would draw all fields of the form anew. */
  readonly listeners = {
    onVnodeMounted: (widget: VNode) => {
      this.take(widget)
      this.given = this.value
    },
    onVnodeUpdated: (widget: VNode) => {
      const before = this.value
      this.take(widget)
      // Filled in by the page. Lists and records may be new on every render without having changed.
      if (typeof this.value !== 'object' && !Object.is(this.value, before)) this.message.value = undefined
    },
    onVnodeUnmounted: (widget: VNode) => {
      if (widget.el === this.widget?.el) this.reset()
    },
    'onUpdate:modelValue': () => {
      this.isEdited = true
      this.message.value = undefined
      if (this.moment === 'input') setTimeout(() => this.isEdited && this.judge()) // once the new value is drawn
    },
    onBlur: () => {
      if (this.moment === 'blur') afterClick(() => this.judge())
      if (this.moment === 'leave') afterClick(() => this.isEdited && this.message.value === undefined && this.judge())
    },
  }

  private take(widget: VNode) {
    this.widget = widget
    owners.set(widget.component ?? widget, this)
    this.takeLength()
  }

  /** With a `maxlength` the browser would cut what is pasted, without a word: a password that nobody knows. */
  private takeLength() {
    const input = this.element?.querySelector<HTMLInputElement | HTMLTextAreaElement>('[maxlength]')
    if (!input) return
    this.room = input.maxLength
    input.removeAttribute('maxlength')
  }

  private get value(): unknown {
    const props = this.widget?.props
    return props && ('modelValue' in props ? props.modelValue : props['model-value'])
  }

  /** Absent while the field is not on the page. */
  get element() {
    const node = this.widget?.el as Element | Text | null | undefined
    if (!node?.isConnected || owners.get(this.widget!.component ?? this.widget!) !== this) return undefined
    return node instanceof Element ? node : (node.nextElementSibling ?? undefined)
  }

  judge() {
    this.message.value = undefined
    for (const rule of this.rules) {
      const verdict = rule(this.value as never)
      if (verdict === true) continue
      this.message.value = verdict || ''
      return false
    }
    const room = Math.max(this.room, String(this.given ?? '').length)
    if (typeof this.value !== 'string' || this.value.length <= room) return true
    this.message.value = t('Максимум {0} символов', [this.room])
    return false
  }

  reset() {
    this.isEdited = false
    this.message.value = undefined
  }

  focus() {
    const { element } = this
    const control = element?.querySelector(controls) ?? element?.querySelector('button') ?? element
    if (control instanceof HTMLElement) focusSoon(control)
    if (element && !isInView(element)) element.scrollIntoView({ block: 'center' })
  }
}
