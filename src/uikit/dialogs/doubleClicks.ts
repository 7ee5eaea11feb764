/**
 * Many customers press everything twice: they double-click, a finger trembles, and Enter is pressed again because nothing
 * seems to happen. What has come up under the finger or the focus meanwhile, a dialog's "Pay" or the next step's "Order",
 * nobody has read: such a press counts only for what the first one was meant for, and does not close a dialog beside it.
 */
interface Press {
  /** "mouse", "touch", "pen" or a key. */
  by: string
  at: number
  x: number
  y: number
  control: Element
  /** Absent once it has been answered. */
  words?: string
}

const nowhere: Press = { by: '', at: 0, x: NaN, y: NaN, control: document.documentElement, words: '' }
let last = nowhere
/** Of the presses that follow each other at once on one spot, or by one key: the others are repetitions. */
let first = nowhere
/** When the press of a control was answered, and where somebody had gone on pressing meanwhile. */
let answer = nowhere
let focusedAt = 0

type Spot = Pick<Press, 'x' | 'y'>
const fingertip = 30
const isClose = (one: Spot, other: Spot) => Math.hypot(one.x - other.x, one.y - other.y) < fingertip
/** Between two halves, in ms, by the device's clock: however slow the page is. */
const longestPause = { finger: 350, key: 700 }
/** Nobody has read so soon what the focus was put on, or an answer, in ms. */
const unread = 500

const controls = 'a[href], button, input, select, textarea, label, summary, [role], [tabindex]'
const controlOf = (target: EventTarget | null) =>
  target instanceof Element ? (target.closest(controls) ?? target) : document.documentElement

/** A button may stay and mean another thing: "Add" a moment ago, "Replace" now. */
const wordsOf = (control: Element) => (control.matches('a, button, [role=button]') ? control.textContent : '')
const isAsBefore = ({ control, words }: Press) => wordsOf(control) === words

/** Who keeps pressing in a quick rhythm has seen by then what the first press has brought. */
const hasRead = (control: Element, at: number) =>
  first.words === undefined && first.control.contains(control) && at - answer.at > longestPause.key

function note(press: Press, isRepeated: boolean) {
  if (!isRepeated) first = press
  last = press
}

function notePointer({ pointerType: by, timeStamp: at, clientX: x, clientY: y, target }: PointerEvent) {
  const isNear = by === last.by && isClose({ x, y }, last)
  // How long a mouse may take is the system's setting: its clicks come counted.
  const control = controlOf(target)
  note(
    { by, at, x, y, control, words: wordsOf(control) },
    isNear && !hasRead(control, at) && (by === 'mouse' || at - last.at <= longestPause.finger),
  )
}
function noteMouse({ detail }: MouseEvent) {
  if (last.by === 'mouse' && detail === 1) first = last
}

/** A click on a label clicks its field too. */
const isLabelOf = (label: Element, field: EventTarget | null) =>
  field instanceof HTMLInputElement && [...(field.labels ?? [])].some((own) => own === label)

function stop(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function guardClick(event: MouseEvent) {
  const { detail, target, timeStamp: at, clientX: x, clientY: y } = event
  // The keyboard's clicks have no number, and a finger's are all the first.
  const isRepeated = first !== last && detail >= (last.by === 'mouse' ? 2 : 1)
  const control = controlOf(target)
  const isMeant = (control === first.control && isAsBefore(first)) || isLabelOf(first.control, target)
  const isBlind = control === answer.control && at - answer.at < unread && isClose({ x, y }, answer)
  if (isBlind || (isRepeated && !isMeant)) stop(event)
}

const layerOf = (control: Element) => control.closest('.v-overlay__content, [role=dialog]')
/** The customer goes on in a form that stands there as before. */
const isBeside = (control: Element, press: Press) => {
  const { control: other } = press
  if (other === control) return isAsBefore(press)
  return other.isConnected && layerOf(other) === layerOf(control) && (other.checkVisibility?.() ?? true)
}

const isWritten = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.matches('input, textarea') || target.isContentEditable)

let ignoredKey = ''
function guardKey(event: KeyboardEvent) {
  const { key, repeat, timeStamp: at, target } = event
  const control = controlOf(target)
  const isSoon = at - last.at <= longestPause.key || at - Math.max(focusedAt, answer.at) < unread
  const isFollowing = key === last.by && (repeat || (isSoon && !hasRead(control, at)))
  note({ ...nowhere, by: key, at, control, words: wordsOf(control) }, isFollowing)
  // A list that opens and a choice in it order nothing, and can be made blindly.
  const isPress =
    !control.matches('[role=option], [role=combobox], [aria-haspopup]') &&
    (key === 'Enter' || (key === ' ' && !isWritten(target)))
  ignoredKey = isPress && isFollowing && !isBeside(control, first) ? key : ''
  if (ignoredKey) stop(event)
}
/** Some browsers press a button when the space bar is let go. */
function guardKeyEnd(event: KeyboardEvent) {
  if (event.key === ignoredKey) stop(event)
}

let isWatching = false
/** From then on, however often it is called. */
export function watchPresses() {
  if (isWatching) return
  isWatching = true
  addEventListener('pointerdown', notePointer, { capture: true, passive: true })
  addEventListener('mousedown', noteMouse, { capture: true, passive: true })
  addEventListener('click', guardClick, { capture: true })
  addEventListener('keydown', guardKey, { capture: true })
  addEventListener('keyup', guardKeyEnd, { capture: true })
  addEventListener('input', () => (last = { ...last, by: '' }), { capture: true, passive: true }) // typed or pasted between
  addEventListener('focusin', ({ timeStamp }) => (focusedAt = timeStamp), { capture: true, passive: true })
}

/**
 * The press of this control has brought what nobody can have read yet: "The price has changed", "The order may have been
 * accepted". Its second half agrees to nothing, nor does the next press of somebody who kept pressing while he waited.
 */
export function answerPress(control = nowhere.control) {
  // What is inert leaves its presses to what stands around it, and Enter in a field presses its form's button.
  if (first.control.contains(control) || control.closest('form')?.contains(first.control)) delete first.words
  const isInVain = last.control !== control && last.control.contains(control)
  answer = { ...(isInVain ? last : nowhere), control, at: performance.now() }
}

/** What the customer has pressed last: Safari gives a clicked button no focus. */
export const pressedControl = () => (last === nowhere ? undefined : last.control)
