import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  ProfileServiceHttpClient,
  type LegalProfile,
  type PersonProfile,
} from '@/service-definitions/customerProtected.v1'
import { createServiceError } from '../../createServiceError'
import { sentCodeId, usePhoneVerification } from '../../phone/usePhoneVerification'
import { useSettingsInfoStore } from '../settingsInfoStore'

/** Proves that the customer holds the account's phone; it travels with the save. */
export interface ConfirmedCode {
  code_id: number
  code_text: string
}

export function useProfileEdit() {
  const profile = createServiceClient(ProfileServiceHttpClient)
  const { info } = useSettingsInfoStore()
  const { codeId, codeText, checkSmsCode } = usePhoneVerification()

  async function sendEditProfileCode() {
    const reply = await profile.sendVerificationCode({}, noInvalidateOptions())
    codeId.value = sentCodeId('SettingsProfileEdit.SendCodeError', reply)
  }

  const editProfile = (owner: { person: PersonProfile } | { legal: LegalProfile }, code: ConfirmedCode) =>
    info.change(
      async () => {
        const request = { ...owner, ...code, code_id: String(code.code_id) }
        const { success, error } = await profile.updateProfile(request, noInvalidateOptions())
        const texts = {
          CANNOT_EDIT: t('Редактирование данных недоступно. Обратитесь в службу поддержки.'),
          WRONG_CODE: t('Код введён неверно'),
          CODE_EXPIRED: t('Истёк срок действия кода'),
        }
        if (!success) throw createServiceError('SettingsProfileEdit.EditProfileError', texts, error)
      },
      { reload: false }, // the page does, together with the customer
    )

  return { codeId, codeText, checkSmsCode, sendEditProfileCode, editProfile }
}
