import { AppError } from '@/core/errors/errors'
import { isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { SecurityServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import { createServiceError } from '../../createServiceError'
import { verify } from '../identity/verification'

function warnOfUnknownOutcome(error: unknown): never {
  if (!isUnanswered(error)) throw error
  throw new AppError(t('Ответ не получен. Возможно, пароль уже изменён: сохраните и старый, и новый'))
}

/** For a lost reply: a password that proves who the customer is has come into force. Any other outcome stays unknown. */
export const unlessInForce = (password: string) => (error: unknown) =>
  unlessDone<unknown>(() => verify('password', password).then(() => true))(error).catch(warnOfUnknownOutcome)

export async function changePassword(old_password: string, new_password: string) {
  const service = createServiceClient(SecurityServiceHttpClient)
  const texts = {
    WRONG_OLD_PASSWORD: t('Старый пароль введён некорректно'),
    INVALID_PASSWORD_FORMAT: t(
      'Пароль должен содержать от 8 до 64 символов и содержать только буквы, цифры и спецсимволы',
    ),
    SAME_AS_OLD_PASSWORD: t('Новый пароль должен отличаться от старого'),
    PASSWORD_ALREADY_USED: t('Этот пароль уже использовался'),
  }
  await accept(service.changePassword({ old_password, new_password }), 'success', (error) => {
    const { message } = createServiceError('SettingsSecurity.ChangePasswordError', texts, error)
    return new AppError(`${t('Произошла ошибка')}: ${message}`, error?.code)
  }).catch(unlessInForce(new_password))
}
