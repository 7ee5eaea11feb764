/** What surrounds a pressed button: it is inert while the press is being answered. */
import { nextTick } from 'vue'

/**
 * All but the pressed button, which is locked by itself, and what leads away: links, and the heading with the buttons beside it,
 * which close the dialog.
 */
function partsOf(place: Element, heading: Element | null, pressed: Element): Element[] {
  return [...place.children].flatMap((child) => {
    if (heading && child.contains(heading) && !child.contains(pressed)) return []
    if (child === pressed || child.matches('a[href]')) return []
    const isMixed = child.contains(heading) || child.contains(pressed) || child.querySelector('a[href]')
    return isMixed ? partsOf(child, heading, pressed) : [child]
  })
}

/** The dialog or page, or with `isForm` no more than the form. */
function surroundingsOf(pressed: Element, isForm: boolean) {
  const form = isForm && pressed.closest('form')
  // Links and the heading's buttons inside the form stay usable: they lead away from it. And a browser takes a form in which
  // nothing can be reached for accepted: it would offer to keep a password that is then refused.
  const isMixed = form && form.querySelector('a[href], h1, [autocomplete$=password]')
  if (form) return isMixed ? partsOf(form, form.querySelector('h1'), pressed) : [form]
  const place = pressed.closest('.v-overlay__content, main')
  return place ? partsOf(place, place.querySelector(place.matches('main') ? 'h1' : 'h2'), pressed) : []
}

let awaited: HTMLElement | undefined

/** For a field that is wrong: while its form is frozen, the focus comes as soon as that is over. */
export function focusSoon(control: HTMLElement) {
  if (control.closest('[inert]')) awaited = control
  else control.focus({ preventScroll: true })
}

/**
 * What stands in a form is what is sent: until the returned function is called nothing in it can be changed, by mouse or
 * keyboard. Then the focus goes to the field that asks for it, being wrong or new, or comes back to where it was.
 */
export function freeze(pressed: Element, isForm: boolean) {
  awaited = undefined
  const { activeElement } = document
  const place = pressed.closest('.v-overlay__content, main')
  const findEager = () => [...(place?.querySelectorAll<HTMLElement>('input[autofocus]') ?? [])]
  const known = findEager()
  let frozen: Element[] = []
  let isOver = false
  void nextTick(() => {
    // An element that the page itself has made inert stays so afterwards.
    if (!isOver) frozen = surroundingsOf(pressed, isForm).filter((element) => !element.closest('[inert]'))
    for (const element of frozen) element.setAttribute('inert', '')
  })
  return async () => {
    isOver = true
    for (const element of frozen) element.removeAttribute('inert')
    await nextTick()
    const holder = document.activeElement
    // The focus may still be in a closing dialog, which is inert.
    const hasLostFocus = holder === document.body || holder?.contains(activeElement) || holder?.closest('[inert]')
    const next = awaited ?? findEager().find((field) => !known.includes(field)) ?? activeElement
    awaited = undefined
    if (hasLostFocus && next instanceof HTMLElement) next.focus({ preventScroll: true })
  }
}
