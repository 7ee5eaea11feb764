import { computed } from 'vue'
import { useDoor } from '../sections/doors'

/** Support tickets with an answer that the customer has not seen. */
export function useUnreadTickets() {
  const tickets = useDoor('tickets')
  return computed(() => tickets.value?.ticketList.filter((ticket) => !ticket.is_read) ?? [])
}
