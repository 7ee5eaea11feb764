import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { PrefilledTicket } from '@/core/links/ticketLink'
import type { IdentityInfo } from '@/service-definitions/esiaProtected'

/** Browsers read "03.04.1988" as the 4th of March: what isn't written year first stays as it is. */
const showDay = (day = '') => (/^\d{4}-/.test(day) && formatDate(day, 'dd.MM.yyyy')) || day

function describe({ user_info, registry_user_info: person, org_info: organization }: IdentityInfo) {
  if (user_info)
    return new Map([
      [t('ФИО'), person?.fio],
      [t('Серия и номер паспорта'), person?.document],
      [t('Дата рождения'), showDay(person?.birthday)],
    ])
  return new Map([
    [t('Название организации'), organization?.name],
    [t('ИНН'), organization?.inn],
  ])
}

/** Completes the lines that hold a label alone ("ИНН - "); those with a value stay as they are. */
export function fillIdentity(ticket: PrefilledTicket, identity: IdentityInfo): PrefilledTicket {
  const values = describe(identity)
  const lines = ticket.text.split('\n').map((line) => {
    const label = line.replace(/ - *$/, '')
    const value = values.get(label)
    return value ? `${label} - ${value}` : line
  })
  return { ...ticket, text: lines.join('\n') }
}
