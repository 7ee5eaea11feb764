/** A menu that is no list leaves the focus outside: this takes it to where the keyboard begins, unless it is in already. */
export function focusInside(menu: HTMLElement | null, start: string) {
  if (menu && !menu.contains(document.activeElement)) menu.querySelector<HTMLElement>(start)?.focus()
}
