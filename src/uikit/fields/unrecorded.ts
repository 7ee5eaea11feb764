import type { Directive } from 'vue'

const mark = (field: Element) =>
  field.querySelectorAll('input, textarea').forEach((input) => input.classList.add('ym-disable-keys'))

/** Keeps a field's secret from the counter that records visits. It looks at the input itself; a widget gives classes to its frame. */
export const vUnrecorded: Directive<Element> = { mounted: mark, updated: mark }
