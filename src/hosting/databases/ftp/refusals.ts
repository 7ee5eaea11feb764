/** The service's refusals in words. */
import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CreateAccountErrorCode, EnableSshErrorCode } from '@/service-definitions/ftp.v1'

type RefusalCode = keyof typeof CreateAccountErrorCode | keyof typeof EnableSshErrorCode

const betterPassword = () => t('Придумайте другой или нажмите «Сгенерировать пароль».')

export const refusals = (): RefusalTable<RefusalCode> => ({
  PASSWORD_TOO_SHORT: t('Пароль должен быть не короче 6-ти символов'),
  PASSWORD_INCORRECT: { text: t('Некорректный пароль'), advice: betterPassword() },
  PASSWORD_TOO_WEAK: { text: t('Простой пароль'), advice: betterPassword() },
  PASSWORD_EMPTY: t('Пароль не должен быть пустым'),
  INVALID_SEQUENCE_IN_PASSWORD: {
    text: t('Пароль не может совпадать с именем пользователя или частью имени пользователя'),
    field: 'password',
  },
  ALREADY_EXISTS: { text: t('Запись с таким логином уже создана'), field: 'login' },
  SUFFIX_EMPTY: t('Логин не должен быть пустым'),
  SUFFIX_TOO_LONG: t('Длина логина не может быть больше 32 символов'),
  SUFFIX_INVALID: {
    text: t('Суффикс неверный'),
    advice: t('Можно использовать только английские буквы и цифры'),
  },
  PATH_INVALID: {
    text: t('Путь к директории может содержать символы английского алфавита, и символы {0}', ['"-", "_", "."']),
    field: 'path',
  },
  INVALID_HOMEDIR: { text: t('Невозможно использовать данную директорию'), field: 'path' },
  OUT_OF_LIMIT: {
    text: t('Превышено максимальное количество FTP-аккаунтов'),
    advice: t('Удалите ненужный аккаунт или выберите тариф, на котором их больше.'),
  },
  SSH_UNAVAILABLE: {
    text: t('Доступно только на платном хостинге'),
    advice: t('Создайте аккаунт без SSH или перейдите на платный тариф.'),
  },
  NOT_AVAILABLE: {
    text: t('Доступно только на платном хостинге'),
    advice: t('Чтобы включить SSH, перейдите на платный тариф.'),
  },
})
