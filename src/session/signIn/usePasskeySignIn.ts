import { AppError, createNamedError } from '@/core/errors/errors'
import { createServiceClient } from '@/core/transport/clients'
import { t } from '@/core/text/i18n'
import { PasskeyServiceHttpClient, type FinishAuthenticationResponse } from '@/service-definitions/authPublic.v1'
import { describeLoginError } from '../authErrors'
import { isCeremonyCancelled, useWebAuthn } from '../webAuthn'
import { useSignIn } from './useSignIn'

type RefusalCode = NonNullable<FinishAuthenticationResponse['error']>['code']

function describe(code?: RefusalCode) {
  switch (code) {
    case 'INCORRECT_PASSKEY':
      return { message: t('Аутентификация с данным ключом недоступна') }
    case 'IP_BLOCKED':
      return {
        message: t(
          'Доступ с Вашего IP-адреса запрещен. Пожалуйста, обратитесь в службу поддержки для решения данного вопроса',
        ),
      }
    case 'ACCOUNT_ON_MAINTENANCE':
      return { message: t('Вход в панель управления недоступен. Выполняется обновление, попробуйте позже') }
    default:
      return describeLoginError(code)
  }
}

/** Signs in with a passkey of this device. */
export function usePasskeySignIn() {
  const { auth, enterPanel } = useSignIn()
  const { startAuthentication } = useWebAuthn()
  const service = createServiceClient(PasskeyServiceHttpClient)

  return async () => {
    const { session_id, request_options } = await service.startAuthentication()
    let authentication_response
    try {
      authentication_response = await startAuthentication({ optionsJSON: request_options })
    } catch (error) {
      if (!isCeremonyCancelled(error)) {
        console.error('[passkey]', error)
        throw new AppError() // the browser's own errors are shown to nobody
      }
      throw new AppError(
        t('Вход с помощью Passkey не выполнен. Запрос отменён или устройство не подходит, попробуйте снова.'),
      )
    }
    const { token, error } = await service.finishAuthentication({ session_id, authentication_response })
    if (!token) throw createNamedError(describe(error?.code))
    await auth.setToken(token)
    auth.syncLogin()
    await enterPanel()
  }
}
