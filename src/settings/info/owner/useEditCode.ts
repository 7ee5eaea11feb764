import { t } from '@/core/text/i18n'
import { useQuestion } from '@/uikit/dialogs/useQuestion'
import SettingsCommonPhoneVerifyModal from '../../phone/SettingsCommonPhoneVerifyModal.vue'
import SettingsInfoEditCodeConfirm from './SettingsInfoEditCodeConfirm.vue'
import type { ConfirmedCode } from './useProfileEdit'

/** The code from an SMS that a change of the owner's data needs; undefined when the customer gives up. */
export function useEditCode() {
  const { dialog, ask } = useQuestion()
  const askForCode = () =>
    ask<ConfirmedCode | undefined>((answer) =>
      dialog.open(SettingsCommonPhoneVerifyModal, {
        customComponent: SettingsInfoEditCodeConfirm,
        customTitle: t('Изменение контактных данных'),
        customText: t('Вы сможете изменить данные аккаунта после подтверждения номера телефона.'),
        onClose: (code) => answer(code as ConfirmedCode | undefined),
      }),
    )
  return { dialog, askForCode }
}
