import { withoutMarks } from './typed'

/** What phones must write as it is typed: addresses, hosts, commands, keys, numbers. */
const exactFields = '[autocapitalize], [autocapitalize] *, [inputmode]'

/** An unbreakable blank is a letter to the shell, and to a server no blank. */
export const readExactly = (text: string) => withoutMarks(text).replace(/\p{Zs}/gu, ' ')

/**
 * Pages and letters bring along marks that nobody sees. In a value for a machine they would be a part of the name: letters go to
 * nobody, a command isn't found. The fields for such values never hear of them. Free text keeps every sign, and so does what is
 * `data-verbatim`: a password.
 */
export function dropPastedMarks() {
  const drop = (event: Event) => {
    const field = event.target
    if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
    if (!field.matches(exactFields) || field.closest('[data-verbatim]')) return
    // Phones compose each word, and whoever writes to the field meanwhile gets its letters twice.
    if ((event as InputEvent).isComposing) return
    const [typed, caret] = [field.value, field.selectionEnd]
    const text = readExactly(typed)
    if (text === typed) return
    field.value = text
    const { length } = readExactly(typed.slice(0, caret ?? 0))
    if (caret !== null) field.setSelectionRange(length, length) // an e-mail field tells none
    if (event.type === 'compositionend') field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  for (const name of ['input', 'compositionend']) addEventListener(name, drop, { capture: true })
}
