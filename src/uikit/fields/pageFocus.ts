/**
 * For the field in which a page begins, `:autofocus="!isBusyElsewhere()"`: a customer who has gone into the header or a
 * dialog while the page was loading keeps the focus there.
 */
export const isBusyElsewhere = () =>
  Boolean(document.activeElement?.closest('input, textarea, button, [role=dialog], [role=listbox], [role=menu]'))
