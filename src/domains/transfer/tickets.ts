/** Links to the support page with a ticket begun; the customer fills in what follows each colon. */
import { t } from '@/core/text/i18n'
import { ticket } from '../ticket'

const blanks = (...labels: string[]) => labels.map((label) => `${label}:`)

export const premiumTransferTicket = (name: string) =>
  ticket(
    t('Перенос премиум домена {0}', [name]),
    t('Здравствуи\u0306те. Я хочу перенести премиум домен: {0} на обслуживание в zorun', [name]),
    '',
    t('Данные для переноса'),
    '',
    ...blanks(
      'Auth-code',
      t('ФИО латиницей'),
      t('Почтовый индекс'),
      t('Город латиницей'),
      t('Область / край / штат латиницей'),
      t('Адрес латиницей'),
      t('E-mail'),
      t('Телефон'),
      t('Организация латиницей (для юр. лица)'),
    ),
  )

export const premiumRegistrationTicket = (name: string, years = 1) =>
  ticket(
    t('Приобретение премиум домена {0}', [name]),
    t('Здравствуи\u0306те. Я хочу зарегистрировать премиум домен: {0}', [name]),
    '',
    t('Данные для регистрации'),
    '',
    ...blanks(
      t('ФИО'),
      t('Дата рождения'),
      t('Индекс'),
      t('Город'),
      t('Область / край / штат'),
      t('Улица, дом, квартира'),
      t('Телефон'),
      t('E-mail'),
      t('Название (для юр. лица)'),
    ),
    `${t('Срок регистрации')}: ${years} ${t('год|года|лет', years)}`,
  )

/** For several names, or one that the transfer check has refused. */
export function assistedTransferTicket(names: string[], isOnAnotherAccount: boolean) {
  const request =
    names.length > 1
      ? [t('Под ваше обслуживание необходимо перенести следующие домены:'), '', ...names]
      : [
          `${t('Под ваше обслуживание необходимо перенести домен ')}${names[0]}. `,
          ...(isOnAnotherAccount ? [`${t('Домен находится на другом аккаунте')}.`] : []),
        ]
  return ticket(
    t('Перенос доменов под ваше обслуживание'),
    ...request,
    '',
    t('Ожидаю информацию, что для этого потребуется.'),
  )
}
