/** What support does for an administrator: links to tickets that are written already. */
import { generateTicketLink } from '@/core/links/ticketLink'
import { t } from '@/core/text/i18n'

const maxNamed = 5

export function correctionTicket(names: string[]) {
  const others = names.length - maxNamed
  const rest = others > 0 ? [`${t('и еще')} ${others} ${t('домен|домена|доменов', others)}`] : []
  return generateTicketLink({
    subject: t('Корректировка данных администратора домена'),
    text: [
      `${t('Здравствуйте.')}\n`,
      t('Прошу скорректировать данные текущего администратора домена.'),
      `${t('Домены')}: ${[...names.slice(0, maxNamed), ...rest].join(', ')}.\n`,
      `${t('Что нужно исправить')}:`,
    ].join('\n'),
  })
}

export const verificationTicket = (name: string) =>
  generateTicketLink({
    subject: t('Верификация данных администратора домена {0}', [name]),
    text: t('Необходимо произвести верификацию данных для домена {0}', [name]),
  })
