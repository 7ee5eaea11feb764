/** Whether the screen's width leaves a place for the element. */
export const isElementVisible = (element: HTMLElement | null | undefined) =>
  Boolean(element && (element.offsetWidth || element.offsetHeight || element.getClientRects().length))
