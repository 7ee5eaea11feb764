const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

/** For every value that goes into markup of our own. */
export const escapeHtml = (value: unknown) => String(value ?? '').replace(/[&<>"']/g, (sign) => entities[sign]!)
