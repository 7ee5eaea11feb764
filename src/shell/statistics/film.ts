/**
 * A counter records visits as a film. On the page's body stands "ym-hide-content", so whatever the panel shows, in a form, a
 * dialog or a list, is hidden from it, until an element says with "ym-show-content" that it holds nothing but the panel's own
 * words. What is typed is a matter of its own: the counter looks for the mark on each field.
 */
const fields = 'input, textarea, [contenteditable]'
const mark = (field: Element) => field.classList.contains('ym-disable-keys') || field.classList.add('ym-disable-keys')

/** Before the counter starts: it sees a field after this has. */
export function hideTyping() {
  const markAll = (root: Element) => {
    if (root.matches(fields)) mark(root)
    root.querySelectorAll(fields).forEach(mark)
  }
  markAll(document.body)
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes)
      if (type === 'childList') addedNodes.forEach((node) => node instanceof Element && markAll(node))
      else if ((target as Element).matches(fields)) mark(target as Element) // a new `class` has replaced the mark
  }).observe(document.body, { childList: true, subtree: true, attributeFilter: ['class', 'contenteditable'] })
}
