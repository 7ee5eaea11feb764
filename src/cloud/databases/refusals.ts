/** The back end's refusals in words, each under the field that causes it. */
import { t } from '@/core/text/i18n'

const under = (field: string, text: string) => ({ field, text })

/**
 * Like the other tables here this is a function, so `t` runs when the table is asked for and not
 * once at import.
 */
export function passwordRefusals() {
  const invalid = under(
    'password',
    t('Пароль должен содержать от 6 до 30 символов и состоять из латинских букв разного регистра, цифр и спецсимволов'),
  )
  const weak = under(
    'password',
    t('Пароль недостаточно надежен. Попробуйте использовать другую комбинацию букв, цифр и символов'),
  )
  // The codes with and without ACCESS share their texts, so the same table can be spread into
  // those for databases, accesses and roles.
  return {
    INVALID_ACCESS_PASSWORD: invalid,
    INVALID_PASSWORD: invalid,
    BLACKLISTED_ACCESS_PASSWORD: weak,
    BLACKLISTED_PASSWORD: weak,
  }
}

/**
 * Creating a PostgreSQL database passes 'dbName', so there a refused comment is reported under the
 * name.
 */
export const commentRefusals = (field = 'comment') => ({
  INVALID_DESCRIPTION: under(field, t('Некорректное значение')),
})

/** Refusals that concern the whole order, not a field. */
export const orderRefusals = () => ({
  SERVICE_DISABLED: {
    text: t('Заказ базы данных недоступен для вашего аккаунта'),
    advice: t('Проверьте баланс или обратитесь в поддержку'),
  },
  TEMPORARILY_UNAVAILABLE: t('Создание баз данных временно недоступно. Попробуйте повторить позже'),
  CONFIGURATION_NOT_FOUND: t('Эта конфигурация больше не продаётся. Выберите другую'),
  INVALID_CONFIG_PARAMS: t('Сервис не принял параметры базы данных. Проверьте их значения'),
  PROJECT_NOT_FOUND: t('Выбранный проект не найден. Выберите другой'),
})

/**
 * A new MySQL database can be refused over its password as well as its name. `pgDbRefusals` has no
 * such entries: there the password belongs to the role.
 */
export const mysqlDbRefusals = () => ({
  DB_ALREADY_EXISTS: under('dbName', t('База данных уже существует')),
  INVALID_DB_NAME: under('dbName', t('Имя базы должно состоять из латинских букв или цифр')),
  ...passwordRefusals(),
})

/**
 * For creating an access. A change of password takes `passwordRefusals` alone.
 */
export const accessRefusals = () => ({
  INVALID_ACCESS_HOST: under('host', t('Необходимо указать корректный IP, домен или слово localhost')),
  ACCESS_ALREADY_EXISTS: under('host', t('Доступ уже существует')),
  ...passwordRefusals(),
})

/**
 * Nothing here checks a name. The 1 to 63 characters are words for a check that the back end
 * makes, so they must agree with its rule.
 */
export const pgDbRefusals = () => ({
  DB_ALREADY_EXISTS: under('dbName', t('База данных уже существует')),
  INVALID_DB_NAME: under(
    'dbName',
    t(
      'Имя базы должно содержать от 1 до 63 символов, начинаться с буквы или _ и состоять из латинских букв разного регистра, цифр или _',
    ),
  ),
  DB_NAME_IS_RESERVED: under('dbName', t('Данное имя зарезервировано под системные нужды')),
})

export const newRoleRefusals = () => ({
  INVALID_ROLE_NAME: under(
    'roleName',
    t(
      'Имя роли должно содержать от 1 до 63 символов, начинаться с буквы или _ и состоять из латинских букв разного регистра, цифр или _',
    ),
  ),
  ROLE_NAME_IS_RESERVED: under('roleName', t('Данное имя зарезервировано под системные нужды')),
  ROLE_ALREADY_EXISTS: under('roleName', t('Пользователь уже существует')),
  ...passwordRefusals(),
})

/**
 * There are no entries for the name: `editRole` uses it only to find the role, and what it edits
 * are the password and the parents.
 */
export const editedRoleRefusals = () => ({
  INVALID_PARENT_ROLE_LIST: under('parents', t('Невозможно выполнить наследование от указанных пользователей')),
  ...passwordRefusals(),
})

/** Refusals of an address that may connect from outside. */
export function subnetRefusals(text: string) {
  // A single address and a whole network that are already covered get the same advice. `text` is
  // the caller's general failure, so only the advice tells the cases apart.
  const isCovered = { text, advice: t('Этот адрес уже разрешён или пересекается с разрешённой сетью') }
  return {
    IP_IS_IN_EXISTED_SUBNET: isCovered,
    SUBNET_IS_IN_EXISTED_SUBNET: isCovered,
    SUBNET_IS_PRIVATE: { text, advice: t('Для приватной сети разрешение не нужно') },
  }
}

/** After a lost reply to something that would be refused as a double if it were sent again. */
export const mayBeThereText = () =>
  t('Ответ сервера не получен, но запрос мог быть выполнен. Проверьте список, прежде чем повторять')
