/**
 * Many customers press everything twice: they double-click, a finger trembles, or nothing seems to happen. What has come up
 * under the finger meanwhile, a dialog's "Pay" or the next step's "Order", nobody has read. So on one spot a second press
 * counts only for what the first was meant for, and does not close a dialog beside it.
 */
interface Press {
  at: number
  x: number
  y: number
  control: Element
  name: string | null
  /** Those that stood there already. The next toast slides up under the finger, and its cross is meant as well. */
  known: WeakSet<Element>
}

/** Nobody reads what has just come up in less, in ms. */
export const unread = 500
const fingertip = 24
/** A hand moves a mouse further between two presses than the system takes for a double click. */
const slip = 10

let last: Press | undefined
/** The control that was pressed last, by whatever device: Safari gives a clicked button no focus. */
let pressed: Element | undefined

const controls = 'a[href], button, input, select, textarea, label, summary, [tabindex]'
const controlOf = (target: EventTarget | null) =>
  target instanceof Element ? (target.closest(controls) ?? target) : document.documentElement

/** A button may stay and mean another thing: "Add" a moment ago, "Replace" now. */
const nameOf = (control: Element) =>
  control.getAttribute('aria-label') ?? (control.matches('a, button') ? control.textContent : '')

function stop(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** The system counts the clicks of a mouse. Without a pointer a click has no place. */
function isHere({ pointerType, detail, clientX, clientY }: PointerEvent, control: Element, { x, y, ...last }: Press) {
  const way = Math.hypot(clientX - x, clientY - y)
  if (pointerType === 'mouse') return detail > 1 || (way < slip && control.matches('.v-dialog > .v-overlay__scrim'))
  return detail ? way < fingertip : control === last.control
}

const countLayers = () => document.querySelectorAll('.v-overlay--active:not(.v-tooltip)').length
let layers = 0
const noteLayers = () => void (layers = countLayers())

function judgeClick(event: PointerEvent) {
  const { target, timeStamp: at, clientX: x, clientY: y } = event
  const control = controlOf(target)
  // A searched list closes as soon as the mouse is down. Beside a dialog, the click was meant for that alone.
  if (countLayers() < layers && control.matches('.v-dialog > .v-overlay__scrim')) {
    last = { at, x, y, control: document.documentElement, name: null, known: new WeakSet() }
    return stop(event)
  }
  const name = nameOf(control)
  if (last && at - last.at < unread && isHere(event, control, last)) {
    const isKnown = control === last.control || last.known.has(control)
    if (!isKnown || (name !== last.name && !control.matches('input, label'))) return stop(event)
  }
  pressed = control
  last = { at, x, y, control, name, known: new WeakSet(document.querySelectorAll(controls)) }
}

const noteKey = ({ target }: KeyboardEvent) => (pressed = controlOf(target))

/** From then on, however often it is called. */
export function watchPresses() {
  addEventListener('mousedown', noteLayers, { capture: true, passive: true })
  addEventListener('click', judgeClick, { capture: true })
  addEventListener('keydown', noteKey, { capture: true, passive: true })
}

/** What the customer has pressed last. */
export const pressedControl = () => pressed

/**
 * The press of a button has brought what nobody can have read yet: "The price has changed", "The order may have been
 * accepted". For a moment it takes no other, be it a double press or that of somebody who kept pressing while he waited.
 */
export function rest(button?: Element) {
  if (!(button instanceof HTMLButtonElement)) return
  const wake = () => {
    button.style.pointerEvents = ''
    button.removeEventListener('click', stop, { capture: true })
  }
  button.style.pointerEvents = 'none' // the cursor shows it, and browser tests wait for its end
  button.addEventListener('click', stop, { capture: true }) // by Enter, also in a field of its form
  addEventListener('input', wake, { once: true }) // a customer who corrects a field has read it
  setTimeout(wake, unread)
}
