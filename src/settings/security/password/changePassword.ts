import { AppError } from '@/core/errors/errors'
import { isUnanswered } from '@/core/errors/lostReply'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { SecurityServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import { createServiceError } from '../../createServiceError'

/** The account's record knows only the day of the last change, and a wrong "changed" would lock the customer out. */
function warnOfUnknownOutcome(error: unknown): never {
  if (!isUnanswered(error)) throw error
  throw new AppError(t('Ответ не получен. Возможно, пароль уже изменён: сохраните и старый, и новый'))
}

export async function changePassword(old_password: string, new_password: string) {
  const service = createServiceClient(SecurityServiceHttpClient)
  const { success, error } = await service.changePassword({ old_password, new_password }).catch(warnOfUnknownOutcome)
  if (success) return
  const { message } = createServiceError(
    'SettingsSecurity.ChangePasswordError',
    {
      WRONG_OLD_PASSWORD: t('Старый пароль введён некорректно'),
      INVALID_PASSWORD_FORMAT: t(
        'Пароль должен содержать от 8 до 64 символов и содержать только буквы, цифры и спецсимволы',
      ),
      SAME_AS_OLD_PASSWORD: t('Новый пароль должен отличаться от старого'),
      PASSWORD_ALREADY_USED: t('Этот пароль уже использовался'),
    },
    error,
  )
  throw new AppError(`${t('Произошла ошибка')}: ${message}`, error?.code)
}
