/** What surrounds a pressed button: it is inert while the press is being answered. */
import { nextTick } from 'vue'

const waysOut = 'a[href]'

/** All but what leads away: links, and the heading with the buttons beside it, which close the dialog. */
function partsOf(place: Element, heading: Element | null, pressed: Element, open = waysOut): Element[] {
  return [...place.children].flatMap((child) => {
    if (heading && child.contains(heading) && !child.contains(pressed)) return []
    if (child.matches(open)) return []
    return child.contains(heading) || child.querySelector(open) ? partsOf(child, heading, pressed, open) : [child]
  })
}

/** The dialog or page, or with `isForm` no more than the form. */
function surroundingsOf(pressed: Element, isForm: boolean) {
  const form = isForm && pressed.closest('form')
  if (form) {
    // A browser takes a form in which nothing can be reached for accepted: it would offer to keep a password that is then
    // refused. So there the button stays, which is locked by itself.
    const open = form.querySelector('[autocomplete$=password]') ? `${waysOut}, [type=submit]` : waysOut
    // Links and the heading's buttons inside the form stay usable: they lead away from it.
    return form.querySelector(`${open}, h1`) ? partsOf(form, form.querySelector('h1'), pressed, open) : [form]
  }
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
