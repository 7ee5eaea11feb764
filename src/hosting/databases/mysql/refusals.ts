/** The back end's refusals in words. */
import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { AddAccessErrorCode, ChangePasswordErrorCode, CreateDbErrorCode } from '@/service-definitions/mysql.v1'
import { hostRuleText, passwordRuleText } from './mysqlRules'

type Refused<Codes> = { code?: keyof Codes & string } | undefined

const passwordRefusals = () => ({
  INVALID_PASSWORD: { text: passwordRuleText(), field: 'password' },
  PASSWORD_TOO_WEAK: { text: passwordRuleText(), field: 'password' },
  INVALID_SEQUENCE_IN_PASSWORD: {
    text: t('Пароль не может совпадать с именем пользователя или частью имени пользователя'),
    field: 'password',
  },
})

export class CreateDatabaseError extends RefusalError {
  override name = 'CreateDatabaseError'
  constructor(refusal: Refused<typeof CreateDbErrorCode>) {
    const table: RefusalTable<keyof typeof CreateDbErrorCode> = {
      ...passwordRefusals(),
      DB_ALREADY_EXISTS: { text: t('База данных уже существует'), field: 'name' },
      DB_LIMIT_EXCEEDED: t('Превышен лимит БД'),
      INVALID_DB_NAME: { text: t('Имя базы данных должно содержать только латиницу'), field: 'name' },
      INVALID_COMMENT: { text: t('Ошибка валидации комментария'), field: 'comment' },
    }
    super(refusal, table, t('Не удалось создать БД.'))
  }
}

export class AddDbAccessError extends RefusalError {
  override name = 'AddDbAccessError'
  constructor(refusal: Refused<typeof AddAccessErrorCode>) {
    const table: RefusalTable<keyof typeof AddAccessErrorCode> = {
      ...passwordRefusals(),
      INVALID_HOST: { text: hostRuleText(), field: 'host' },
      NOT_ALLOWED: t('Доступно только на платном хостинге'),
      DECRYPTION_FAIL: { text: t('Невозможно сохранить пароль для этого доступа'), field: 'host' },
      ACCESS_ALREADY_EXISTS: { text: t('Доступ уже существует'), field: 'host' },
    }
    super(refusal, table, t('Не удалось добавить доступ'))
  }
}

export class UpdateAccessError extends RefusalError {
  override name = 'UpdateAccessError'
  constructor(refusal: Refused<typeof ChangePasswordErrorCode>) {
    const table: RefusalTable<keyof typeof ChangePasswordErrorCode> = {
      ...passwordRefusals(),
      DECRYPTION_FAIL: t('Невозможно сохранить пароль для этого доступа'),
    }
    super(refusal, table, t('Не удалось изменить пароль'))
  }
}
