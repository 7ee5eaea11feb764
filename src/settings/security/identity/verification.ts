/** The ways in which the signed-in customer proves once more who he is. Refusals for the field "answer" go under it. */
import { AppError } from '@/core/errors/errors'
import { accept, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import { PasskeyServiceHttpClient, VerificationServiceHttpClient } from '@/service-definitions/authProtected.v1'
import { ManageServiceHttpClient } from '@/service-definitions/twofa.v1'
import { useCustomerStore } from '@/session/customer'
import { isCeremonyCancelled, useWebAuthn } from '@/session/webAuthn'
import { formatPhone } from '../../phone/formatPhone'

const primaryMethods = ['password', '2fa_sms', '2fa_email', '2fa_totp']

/** The first method that the back end names and the panel knows. */
export const primaryMethodOf = (methods: string[]) =>
  methods.find((method) => primaryMethods.includes(method)) ?? 'password'

export const contactPhone = () => formatPhone(useCustomerStore().customer.getTel())

export const sendCode = (name: 'sms' | 'email') =>
  unlessRefused(createServiceClient(ManageServiceHttpClient).sendCode({ name }, noInvalidateOptions()), {
    RATE_LIMIT_EXCEEDED: { text: t('Превышен лимит отправок кода. Попробуйте позже'), field: 'answer' },
    DELIVERY_FAILED: t('При отправке SMS на номер телефона {0} произошла ошибка', [contactPhone()]),
  })

export async function verify(method: string, answer: string) {
  const isPassword = method === 'password'
  const request = isPassword ? { method, password: answer } : { method, code: answer }
  const service = createServiceClient(VerificationServiceHttpClient)
  const limit = isPassword
    ? t('Превышен лимит проверок пароля. Попробуйте позже')
    : t('Превышен лимит проверок кода. Попробуйте позже')
  await unlessRefused(service.verifyAuthentification(request, noInvalidateOptions()), {
    VERIFICATION_DATA_INVALID: { text: isPassword ? t('Неверный пароль') : t('Некорректный код'), field: 'answer' },
    RATE_LIMIT_EXCEEDED: { text: limit, field: 'answer' },
  })
}

/** Runs the device's prompt; its failures become errors that the customer can read. */
export async function runCeremony<Credential>(ceremony: Promise<Credential>, cancelledText: string) {
  try {
    return await ceremony
  } catch (error) {
    if (isCeremonyCancelled(error)) throw new AppError(cancelledText)
    console.error(String(error))
    throw new AppError(undefined, (error as { code?: string }).code)
  }
}

export async function verifyByPasskey() {
  const service = createServiceClient(PasskeyServiceHttpClient)
  const { session_id, request_options } = await service.startAuthenticationVerification({}, noInvalidateOptions())
  const authentication_response = await runCeremony(
    useWebAuthn().startAuthentication({ optionsJSON: request_options }),
    t('Подтверждение с помощью Passkey не выполнено. Запрос отменён или устройство не подходит, попробуйте снова.'),
  )
  const request = { session_id, authentication_response }
  await accept(service.finishAuthenticationVerification(request, noInvalidateOptions()), 'success', {
    INCORRECT_PASSKEY: t('Аутентификация с данным ключом недоступна'),
  })
}
