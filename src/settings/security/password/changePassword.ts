import { AppError } from '@/core/errors/errors'
import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { SecurityServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import { createServiceError } from '../../createServiceError'
import { verify } from '../identity/verification'

/** If the reply is lost: a password that proves who the customer is has come into force. */
export const sendPassword = (password: string, send: () => Promise<unknown>) =>
  attempt(send, {
    done: () => verify('password', password).then(() => true),
    doubt: t('Ответ не получен. Возможно, пароль уже изменён: сохраните и старый, и новый'),
  })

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
  await sendPassword(new_password, () =>
    accept(service.changePassword({ old_password, new_password }), 'success', (error) => {
      const { message } = createServiceError('SettingsSecurity.ChangePasswordError', texts, error)
      return new AppError(`${t('Произошла ошибка')}: ${message}`, error?.code)
    }),
  )
}
