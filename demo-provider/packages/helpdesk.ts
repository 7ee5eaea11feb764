import { TicketServiceHttpClient, type Ticket } from '@/service-definitions/helpdesk.v1'
import { day } from '../dates'
import { implement } from '../implement'
import { nextId, worldState } from '../world'

const post = (daysAgo: number, text: string) => ({ id: nextId(), text, created_at: `${day(-daysAgo)}T12:30:00+03:00` })

const tickets = worldState<Ticket[]>(({ kind }) =>
  kind === 'demo'
    ? [
        {
          id: nextId(),
          subject: 'Не открывается сайт',
          is_read: false,
          post: [post(1, 'Сайт отвечает ошибкой 502.'), post(0, 'Перезапустили PHP, сайт снова открывается.')],
        },
        { id: nextId(), subject: 'Перенос домена', is_read: true, post: [post(12, 'Как перенести домен к вам?')] },
      ]
    : [],
)

export default implement(TicketServiceHttpClient, { getList: (_, world) => ({ ticket: tickets(world) }) })
