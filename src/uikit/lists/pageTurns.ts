/**
 * For the page buttons below a list's rows, as `@click.capture`: who has read a page to its end goes on with the first row of
 * the next one. A later listener may find a loader in the list's place.
 */
export function beginPageAtTop({ target, currentTarget }: Event) {
  const list = (currentTarget as Element).parentElement!
  const header = parseFloat(getComputedStyle(document.documentElement).scrollPaddingTop)
  if ((target as Element).closest('button') && list.getBoundingClientRect().top < header) list.scrollIntoView()
}
