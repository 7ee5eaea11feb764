const references: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#x27;',
  '`': '&#x60;',
}

/** For every value that goes into markup of our own. */
export const escapeHtml = (value: unknown) => String(value ?? '').replace(/[&<>"'`]/g, (sign) => references[sign]!)
