import { generateTicketLink } from '@/core/links/ticketLink'

/** The link to a ticket that is written already. */
export const ticket = (subject: string, ...lines: string[]) => generateTicketLink({ subject, text: lines.join('\n') })
