/** What support does for an administrator: links to tickets that are written already. */
import { t } from '@/core/text/i18n'
import { ticket } from '../ticket'

const maxNamed = 5

export function correctionTicket(names: string[]) {
  const others = names.length - maxNamed
  const rest = others > 0 ? [`${t('и еще')} ${others} ${t('домен|домена|доменов', others)}`] : []
  return ticket(
    t('Корректировка данных администратора домена'),
    `${t('Здравствуйте.')}\n`,
    t('Прошу скорректировать данные текущего администратора домена.'),
    `${t('Домены')}: ${[...names.slice(0, maxNamed), ...rest].join(', ')}.\n`,
    `${t('Что нужно исправить')}:`,
  )
}

export const verificationTicket = (name: string) =>
  ticket(
    t('Верификация данных администратора домена {0}', [name]),
    t('Необходимо произвести верификацию данных для домена {0}', [name]),
  )
