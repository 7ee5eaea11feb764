import { isAppError } from '@/core/errors/errors'
import { platform } from '@/core/native/native'
import { t } from '@/core/text/i18n'
import { usePasskeyStore } from '@/session/protection'
import { useWebAuthn } from '@/session/webAuthn'
import { showNotification } from '@/uikit/feedback/notifications'
import { runCeremony } from '../identity/verification'

const appNames: Record<string, string | undefined> = { android: 'Zorun Android App', ios: 'Zorun iOS App' }

const warn = (message: string) => showNotification({ type: 'warning', message })

/** Makes a key on this device and hands it to the back end. */
export async function registerPasskey() {
  const store = usePasskeyStore()
  const { session_id, creation_options } = await store.startRegistration()
  try {
    const registration_response = await runCeremony(
      useWebAuthn().startRegistration({ optionsJSON: creation_options }),
      t('Не удалось добавить Passkey. Запрос отменён или устройство не поддерживает создание ключа, попробуйте снова.'),
    )
    await store.addPasskey({ session_id, registration_response, app_name: appNames[platform()] })
  } catch (error) {
    const code = isAppError(error) && error.code
    if (code === 'ERROR_AUTHENTICATOR_PREVIOUSLY_REGISTERED') return warn(t('Данный ключ уже добавлен'))
    if (code !== 'TOO_MANY_PASSKEYS') throw error
    return warn(t('Достигнут максимум ключей. Для расширения лимита обратитесь в поддержку'))
  }
  showNotification({ type: 'success', message: t('Ключ успешно добавлен') })
}
