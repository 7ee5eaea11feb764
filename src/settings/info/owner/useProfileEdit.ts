import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  ProfileServiceHttpClient,
  type LegalProfile,
  type PersonProfile,
} from '@/service-definitions/customerProtected.v1'
import { acceptSetting } from '../../createServiceError'
import { sentCodeId, usePhoneVerification } from '../../phone/usePhoneVerification'
import type { OrganizationInfo } from '../organizationInfo'
import { useSettingsInfoStore } from '../settingsInfoStore'

/** Proves that the customer holds the account's phone; it travels with the save. */
export interface ConfirmedCode {
  code_id: number
  code_text: string
}

export type Owner = { person: PersonProfile } | { legal: LegalProfile }

/** Whether the account has this kind of owner, with every field as it was sent. */
function hasOwner(info: OrganizationInfo, owner: Owner) {
  const stored: PersonProfile & LegalProfile = {
    cont_fio: info.fullName,
    cont_mail: info.email,
    birth_date: info.birthDate,
    pp_date: info.passportIssueDate,
    pp_mil: info.passportIssuedBy,
    pp_num: info.passportNumber,
    pp_series: info.passportSeries,
    company: info.companyName,
    inn: info.taxpayerNumber,
    kpp: info.kpp,
    org_phone: info.organizationPhone,
    ja_address: info.legalAddress,
    pa_address: info.postalAddress,
    bank_name: info.bankName,
    bik: info.bik,
    c_acc: info.correspondentAccount,
    r_acc: info.settlementAccount,
  }
  const isLegal = 'legal' in owner
  const sent = Object.entries(isLegal ? owner.legal : owner.person)
  return (
    info.isOrganization === isLegal && sent.every(([field, value]) => stored[field as keyof typeof stored] === value)
  )
}

export function useProfileEdit() {
  const profile = createServiceClient(ProfileServiceHttpClient)
  const { info } = useSettingsInfoStore()
  const { codeId, codeText, checkSmsCode } = usePhoneVerification()

  async function sendEditProfileCode() {
    const reply = await profile.sendVerificationCode({}, noInvalidateOptions())
    codeId.value = sentCodeId('SettingsProfileEdit.SendCodeError', reply)
  }

  const editProfile = (owner: Owner, code: ConfirmedCode) =>
    info.change(
      () => {
        const request = { ...owner, ...code, code_id: String(code.code_id) }
        const texts = {
          CANNOT_EDIT: t('Редактирование данных недоступно. Обратитесь в службу поддержки.'),
          WRONG_CODE: t('Код введён неверно'),
          CODE_EXPIRED: t('Истёк срок действия кода'),
        }
        return acceptSetting(
          profile.updateProfile(request, noInvalidateOptions()),
          'SettingsProfileEdit.EditProfileError',
          texts,
        )
      },
      {
        found: (newest) => newest && hasOwner(newest, owner) && {},
        reload: false, // the page does, together with the customer
      },
    )

  return { codeId, codeText, checkSmsCode, sendEditProfileCode, editProfile }
}
