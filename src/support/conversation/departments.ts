import { t } from '@/core/text/i18n'
import type { StaffPosition, Ticket } from '@/service-definitions/helpdesk.v1'
import { TicketTransferQueue } from '../ticketRecords'

const aroundTheClock = () => t('Круглосуточно')
const weekdays = (from: string, to: string) => () => t('Пн-Пт, с {0} до {1} (МСК)', [from, to])

/** The support's departments and their hours, by the beginning of a ticket's queue. */
const departments: Partial<Record<string, { name: () => string; hours: () => string }>> = {
  admin: { name: () => t('технический отдел'), hours: aroundTheClock },
  manager: { name: () => t('отдел по работе с клиентами'), hours: weekdays('08:00', '17:00') },
  legal: { name: () => t('юридический отдел'), hours: weekdays('09:00', '18:00') },
  finance: { name: () => t('отдел бухгалтерии'), hours: weekdays('09:00', '18:00') },
  commerce: { name: () => t('коммерческий отдел'), hours: weekdays('10:00', '19:00') },
}
const support = { name: () => t('отдел технической поддержки'), hours: aroundTheClock }
const transfers = { name: () => t('отдел переносов'), hours: aroundTheClock }
const transferQueues = new Set<string>(Object.values(TicketTransferQueue))

export function departmentOf({ queue = '' }: Pick<Ticket, 'queue'>) {
  if (transferQueues.has(queue)) return transfers
  return departments[queue.split('_')[0]!] ?? support
}

const engineers = 'dev-64-outlined'
const managers = 'manager-64-outlined'
const helpers = 'support-64-outlined'

/** How the author of an answer is presented. */
const positions: Partial<Record<StaffPosition, { icon: string; label: () => string }>> = {
  ADMIN: { icon: engineers, label: () => t('Технический отдел') },
  CODER: { icon: engineers, label: () => t('Отдел разработки') },
  BOOKER: { icon: 'buch-64-outlined', label: () => t('Финансовый отдел') },
  MANAGER: { icon: managers, label: () => t('Отдел по работе с клиентами') },
  COMMERCE: { icon: managers, label: () => t('Отдел коммерции') },
  EDUCATION: { icon: helpers, label: () => t('Отдел обучения') },
  MARKETING: { icon: helpers, label: () => t('Отдел маркетинга') },
  LEGAL: { icon: helpers, label: () => t('Юридический отдел') },
}
const helper = { icon: helpers, label: () => t('Служба технической поддержки') }

export const presentPosition = (position?: StaffPosition) => (position && positions[position]) ?? helper
