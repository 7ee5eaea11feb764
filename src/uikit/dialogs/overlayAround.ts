const contents = '.v-overlay__content, .zui-dialog__content, .zui-bottom-sheet__content'

/** The dialog that an element stands in. What belongs to the element must open in there, or a touch on it closes the dialog. */
export const overlayAround = (element: Element) => element.closest<HTMLElement>(contents)
