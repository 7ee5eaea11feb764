/**
 * For `@keydown.enter` of a form that costs money or data: it goes with its button, never by an Enter that was meant to leave a
 * field or to hide a phone's keyboard.
 */
export function holdEnter(event: KeyboardEvent) {
  if (event.target instanceof HTMLInputElement) event.preventDefault()
}
