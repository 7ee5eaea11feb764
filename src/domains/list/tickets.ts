/** What support does for a domain: links to tickets that are written already. */
import { t } from '@/core/text/i18n'
import { ticket } from '../ticket'

export const changeAdministratorTicket = (name: string) =>
  ticket(
    t('Изменение данных администратора {0}', [name]),
    `${t('Здравствуйте!')}\n`,
    `${t('Измените данные администратора домена {0} на следующие', [name])}:\n`,
    `1. ${t('ФИО')}`,
    `2. ${t('наименование организации (если указана)')}`,
    '3. e-mail',
    `4. ${t('почтовый адрес, с индексом')}`,
    `5. ${t('контактный номер телефона')}.`,
  )

export const administratorDataTicket = (name: string) =>
  ticket(
    t('Предоставление данных администратора {0}', [name]),
    `${t('Здравствуйте!')}\n`,
    `${t('Предоставьте данные администратора домена {0}', [name])}.`,
  )

export const authInfoTicket = (name: string) =>
  ticket(
    t('Получение AuthInfo-code для домена {0}', [name]),
    `${t('Здравствуйте!')}\n`,
    t('Прошу выдать AuthInfo-code для переноса домена {0} к другому регистратору.', [name]),
  )

export const administratorCheckTicket = (name: string) =>
  ticket(
    t('Проверка данных администратора для получения AuthInfo-code'),
    `${t('Здравствуйте.')}\n`,
    t('Прошу проверить данные администратора домена и разблокировать получение AuthInfo-code.'),
    'Домен: ' + name, // ru only
  )

export const cancelledTransferTicket = (name: string) => ticket(`${t('Отмена переноса домена')} ${name}`)

export const blockedDomainTicket = (name: string) => ticket(`${t('Заблокирован домен')} ${name}`)
