import { escapeHtml } from '@/core/text/html'

/** A name as a value of a text that is shown as markup. */
export const boldName = (name: string) => `<strong>${escapeHtml(name)}</strong>`
