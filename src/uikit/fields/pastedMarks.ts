import { withoutMarks } from './typed'

/** Fields for a machine's values: address, host, command or key say `autocapitalize="none"`, numbers have an `inputmode`. */
const exactFields = '[autocapitalize], [autocapitalize] *, [inputmode]'

function exactFieldOf({ target }: Event) {
  const isText = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
  return isText && target.matches(exactFields) ? target : undefined
}

/** Without invisible marks, and with plain blanks: to a shell an unbreakable one is a letter. */
export const readExactly = (text: string) => withoutMarks(text).replace(/\p{Zs}/gu, ' ')

/**
 * Pages and letters bring along marks that nobody sees. In a value for a machine they would be a part of the name: letters go to
 * nobody, a command isn't found. So they are dropped before such a field gets them. Free text keeps every sign, and so does what is
 * `data-verbatim`: a password.
 */
export function dropPastedMarks() {
  const drop = (event: Event) => {
    const field = exactFieldOf(event)
    if (!field || field.closest('[data-verbatim]')) return
    // Phones compose each word, and whoever writes to the field meanwhile gets its letters twice.
    if ((event as InputEvent).isComposing) return
    const [typed, caret] = [field.value, field.selectionEnd]
    const text = readExactly(typed)
    if (text === typed) return
    field.value = text
    const { length } = readExactly(typed.slice(0, caret ?? 0))
    if (caret !== null) field.setSelectionRange(length, length) // e-mail fields have no caret to read or set
    if (event.type === 'compositionend') field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  for (const name of ['input', 'compositionend']) addEventListener(name, drop, { capture: true })
}

/**
 * Keyboards correct words, so that a mailbox gets another name, and make curly quotes and long dashes. They ask the field as it gets
 * the focus, older iPhones just before.
 */
export function stopCorrections() {
  const stop = (event: Event) => {
    const field = exactFieldOf(event)
    field?.setAttribute('autocapitalize', 'none')
    field?.setAttribute('autocorrect', 'off')
    field?.setAttribute('spellcheck', 'false')
  }
  for (const name of ['pointerdown', 'focus']) addEventListener(name, stop, { capture: true })
}
