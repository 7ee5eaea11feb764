import { onScopeDispose, type Ref } from 'vue'
import { lockPageScroll } from './pageLock'

/** Where the focus was when it first went into an overlay, and what was around. */
const enteredFrom = new WeakMap<Element, Element[]>()

/** The opener and all around it, from the inside out, each with its neighbours: if its line is deleted, these are left. */
function withSurroundings(opener: HTMLElement) {
  const found: (Element | null)[] = [opener]
  for (let next = opener.parentElement; next && !next.matches('main, body'); next = next.parentElement)
    found.push(next, next.nextElementSibling, next.previousElementSibling)
  return found.filter((element) => element !== null)
}

const focusable = ':is(a[href], button, input, select, textarea):not([tabindex="-1"], :disabled)'

/** What is gone, hidden or at work takes no focus. */
function takesFocus(element: Element) {
  ;(element as HTMLElement).focus({ preventScroll: true })
  return document.activeElement === element
}
const focusNearest = (places: Element[]) =>
  places.some((place) => place.isConnected && [place, ...place.querySelectorAll(focusable)].some(takesFocus))

/** A deleted line takes the button along that asked for it, often only when the list has been read anew. */
function giveFocusBack(places: Element[]) {
  if (!focusNearest(places)) return
  const { activeElement: holder } = document
  const { pathname } = location
  const removals = new MutationObserver(() => {
    if (holder?.isConnected) return
    stop()
    if (document.activeElement === document.body && location.pathname === pathname) focusNearest(places)
  })
  const ends = ['focusin', 'keydown', 'pointerdown']
  const stop = () => {
    removals.disconnect()
    ends.forEach((name) => removeEventListener(name, stop, true))
  }
  ends.forEach((name) => addEventListener(name, stop, true))
  removals.observe(document.body, { childList: true, subtree: true })
}

/** The widget set gives the focus back to an activator only; most dialogs are opened by a flag. */
function rememberFocus() {
  /** A menu's entry is gone when its dialog closes: the menu's button stands in for it. */
  let menuButton: HTMLElement | undefined
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    const overlay = (target as Element).closest('.v-overlay')
    const before = relatedTarget instanceof HTMLElement && !relatedTarget.closest('.v-menu') ? relatedTarget : undefined
    const opener = before ?? menuButton
    menuButton = overlay?.matches('.v-menu') ? opener : undefined
    if (overlay && opener && !overlay.contains(opener) && !enteredFrom.has(overlay))
      enteredFrom.set(overlay, withSurroundings(opener))
  })
}

/** Puts the focus on an element that is no control, so that Enter does nothing there and Tab goes on inside. */
function standOn(place: Element) {
  if (!(place instanceof HTMLElement) || !place.isConnected || place.matches(focusable)) return false
  if (place.hasAttribute('tabindex')) return takesFocus(place)
  const leave = () => {
    place.removeAttribute('tabindex')
    place.style.outline = ''
  }
  place.tabIndex = -1
  if (!place.matches('li, tr')) place.style.outline = 'none' // a frame around half the page tells nothing
  place.addEventListener('blur', leave, { once: true })
  if (!takesFocus(place)) leave()
  return document.activeElement === place
}

/**
 * After an entry was removed by keyboard without a question, the focus goes to where it stood. Not to the next entry's button:
 * a further Enter would remove that one as well.
 */
function keepPlaceInLists() {
  let stop = () => {}
  function watchPressed(pressed: HTMLElement) {
    const area = pressed.closest('main, .v-overlay__content')
    const places = withSurroundings(pressed).filter((place) => place !== area && area?.contains(place))
    const { pathname } = location
    let isWaiting = false
    // Later, since what takes the entry's place, such as the next step of a form, may ask for the focus itself.
    const goOn = () => {
      isWaiting = false
      if (area?.querySelector('[inert]')) return // a form that is being sent looks after the focus itself
      const isLost = document.activeElement === document.body && location.pathname === pathname
      if (!isLost || places.some(standOn)) stop()
    }
    const changes = new MutationObserver(() => {
      if (pressed.isConnected || isWaiting) return
      isWaiting = true
      setTimeout(goOn, 100)
    })
    changes.observe(document.body, { childList: true, subtree: true, attributeFilter: ['inert'] })
    stop = () => changes.disconnect()
  }
  document.addEventListener('pointerdown', () => stop(), true)
  document.addEventListener(
    'keydown',
    ({ key, target }) => {
      stop()
      if ((key === 'Enter' || key === ' ') && target instanceof HTMLButtonElement) watchPressed(target)
    },
    true,
  )
}

/** Fields that hold a chosen entry's name. A combobox that begins with one has the class "begins-anew". */
const namedFields = '.v-autocomplete, .begins-anew'

/** In a field that is searched, what is typed takes the place of the chosen entry's name instead of going on behind it. */
function selectChosenName() {
  document.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || !target.closest(namedFields)) return
    const { value } = target
    // Later, since the click that brings the focus also sets the cursor. Not if the first letter was quicker.
    setTimeout(() => document.activeElement === target && target.value === value && target.select())
  })
}

/**
 * Who looks something up in another window has left neither the field that he searches nor its list. The browser tells it as if he
 * had: half a name would become an entry, or be lost with the next key.
 */
function stayWhileAway() {
  let kept: EventTarget | undefined
  let typed: string | undefined
  addEventListener('input', ({ target }) => (typed = (target as HTMLInputElement).value), { capture: true })
  function hide(event: FocusEvent) {
    const { type, target } = event
    if (type === 'blur' && target instanceof Element) {
      // What is left for another place of the page is no longer the active element by then.
      const isLeft = target !== document.activeElement
      // A chosen name is no search: what is typed after the return takes its place.
      const { value } = target as HTMLInputElement
      const isChosen = value && value !== typed && target.closest(namedFields)
      const isSearched = target.closest('[class*="v-autocomplete"], [class*="v-combobox"]')
      kept = isSearched && !isLeft && !isChosen ? target : undefined
    }
    if (target === kept) event.stopImmediatePropagation()
  }
  for (const name of ['blur', 'focusout', 'focus', 'focusin'] as const) addEventListener(name, hide, { capture: true })
}

/** A held Backspace that has emptied a field's text would go on with the entries before it. */
function keepEntries() {
  let hadText = false
  function stopAtStart(event: KeyboardEvent) {
    const { key, repeat, target } = event
    if (key !== 'Backspace' || !(target instanceof HTMLInputElement)) return
    if (!repeat) hadText = target.value !== ''
    else if (hadText && !target.value && target.closest('.v-autocomplete, .v-combobox')) event.stopPropagation()
  }
  addEventListener('keydown', stopAtStart, { capture: true })
}

/** What the whole page's focus goes by, beyond what the browser and the widget set do. */
export function guideFocus() {
  rememberFocus()
  keepPlaceInLists()
  selectChosenName()
  stayWhileAway()
  keepEntries()
}

interface Overlay {
  isActive: Ref<boolean>
  target: Ref<Element | [x: number, y: number] | undefined>
}

/**
 * The scroll strategy of the widget set's menus: they go when their button moves. A slow device reports a movement from
 * before the press only when the menu is open.
 */
export function closeOnScroll({ isActive, target }: Overlay) {
  const place = () => (target.value instanceof Element ? target.value.getBoundingClientRect().top : window.scrollY)
  const before = place()
  function close({ target: scrolled }: Event) {
    // The menu's own list scrolls too, perhaps after a message has moved the button.
    const carries = !(target.value instanceof Element) || (scrolled as Node).contains(target.value)
    if (carries && Math.abs(place() - before) > 1) isActive.value = false
  }
  const options = { capture: true, passive: true }
  document.addEventListener('scroll', close, options)
  onScopeDispose(() => document.removeEventListener('scroll', close, options))
}

/** The scroll strategy of the widget set's dialogs: runs while one is open. */
export function holdPage({ root }: { root: Ref<HTMLElement | undefined> }) {
  const overlay = root.value
  const release = lockPageScroll()
  onScopeDispose(() => {
    release()
    if (!overlay) return
    const { activeElement } = document
    if (activeElement === document.body || overlay.contains(activeElement))
      giveFocusBack(enteredFrom.get(overlay) ?? [])
    enteredFrom.delete(overlay)
  })
}
