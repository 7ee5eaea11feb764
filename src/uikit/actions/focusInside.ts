/** Moves the focus to the element `start` of an opened menu. The widget set does that only for menus that are lists. */
export function focusInside(menu: HTMLElement | null, start: string) {
  if (menu && !menu.contains(document.activeElement)) menu.querySelector<HTMLElement>(start)?.focus()
}
