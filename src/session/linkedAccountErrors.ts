import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'

type Refusal = { code?: string } | undefined

const credentialRefusals = (): RefusalTable<string> => ({
  INCORRECT_CREDENTIALS: t('Переданы неверные аутентификационные данные'),
  CREDENTIALS_INPUT_LIMIT: t('Превышен лимит проверок пароля'),
  INCORRECT_CODE: { text: t('Некорректный код аутентификации'), field: 'code' },
  CODE_SENT_LIMIT: t('Превышен лимит отправки кода аутентификации'),
  CODE_INPUT_LIMIT: t('Превышен лимит проверок кода аутентификации'),
})

export class AddMultiAccountError extends RefusalError<string> {
  override name = 'AddMultiAccountError'
  constructor(refusal: Refusal) {
    super(refusal, {
      ...credentialRefusals(),
      ACCOUNT_ALREADY_ADDED: t('Данный аккаунт уже добавлен в группу'),
      ACCOUNT_IN_BILLING_GROUP: {
        text: t('Нельзя использовать биллинговый аккаунт как мультиаккаунт'),
        field: 'login',
      },
    })
  }
}

export class ConfirmPasswordMultiAccountError extends RefusalError<string> {
  override name = 'ConfirmPasswordError'
  constructor(refusal: Refusal) {
    super(refusal, credentialRefusals())
  }
}

export class RemoveMultiAccountError extends RefusalError {
  override name = 'RemoveMultiAccountError'
}

export class RenameMultiAccountError extends RefusalError {
  override name = 'RenameMultiAccountError'
}
