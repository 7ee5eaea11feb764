/** Any part of the panel may lead to the support page with a ticket already written. */
export interface PrefilledTicket {
  subject: string
  text: string
  /** Marks a ticket of a particular kind. */
  alertType?: string
}

/** Letters, digits, "-" and "_" only: no parser on the way changes them. */
export function encodeTicketPayload(text: string) {
  const bytes = Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte))
  return btoa(bytes.join('')).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')
}

/** Links written by hand or by older pages carry the plain text. Throws for what is neither. */
export function decodeTicketPayload(payload: string) {
  if (payload.startsWith('{')) return payload
  const bytes = atob(payload.replaceAll('-', '+').replaceAll('_', '/'))
  return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(bytes, (sign) => sign.charCodeAt(0)))
}

export const generateTicketLink = (ticket: PrefilledTicket) =>
  `/support?prefilledTicket=${encodeTicketPayload(JSON.stringify(ticket))}`
