import { editOf } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  ProfileServiceHttpClient,
  type LegalProfile,
  type PersonProfile,
} from '@/service-definitions/customerProtected.v1'
import { trimmed } from '@/uikit/fields/typed'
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

/** An organisation's fields under the names that requests use. */
export const legalFieldsOf = (info: OrganizationInfo) => ({
  org_phone: info.organizationPhone,
  inn: info.taxpayerNumber,
  company: info.companyName,
  kpp: info.kpp,
  ja_address: info.legalAddress,
  pa_address: info.postalAddress,
  bank_name: info.bankName,
  bik: info.bik,
  c_acc: info.correspondentAccount,
  r_acc: info.settlementAccount,
})

const storedFields = (info: OrganizationInfo): Record<string, unknown> & PersonProfile & LegalProfile => ({
  cont_fio: info.fullName,
  cont_mail: info.email,
  birth_date: info.birthDate,
  pp_date: info.passportIssueDate,
  pp_mil: info.passportIssuedBy,
  pp_num: info.passportNumber,
  pp_series: info.passportSeries,
  ...legalFieldsOf(info),
})

/** Whether the account has this kind of owner, with every field as it was sent. */
function hasOwner(info: OrganizationInfo, owner: Owner) {
  const stored = storedFields(info)
  const isLegal = 'legal' in owner
  const sent = Object.entries(isLegal ? owner.legal : owner.person)
  return info.isOrganization === isLegal && sent.every(([field, value]) => stored[field] === value)
}

/** The service takes the owner whole: what was not edited stays as another device has left it. */
function ownerIn(stored: Record<string, unknown>, edited: Owner): Owner {
  const take = <Fields extends object>(fields: Fields) =>
    Object.fromEntries(Object.keys(fields).map((field) => [field, trimmed(stored[field])])) as Fields
  return 'legal' in edited ? { legal: take(edited.legal) } : { person: take(edited.person) }
}

export function useProfileEdit() {
  const profile = createServiceClient(ProfileServiceHttpClient)
  const { info } = useSettingsInfoStore()
  const { codeId, codeText, checkSmsCode } = usePhoneVerification()

  async function sendEditProfileCode() {
    const reply = await profile.sendVerificationCode({}, noInvalidateOptions())
    codeId.value = sentCodeId('SettingsProfileEdit.SendCodeError', reply)
  }

  const opened = info.data ? storedFields(info.data) : {}
  const editProfile = (edited: Owner, code: ConfirmedCode) =>
    info.edit(
      async (newest) => {
        const edit = editOf(opened, { ...opened, ...('legal' in edited ? edited.legal : edited.person) })
        const owner = ownerIn(edit(storedFields(newest!)), edited)
        const request = { ...owner, ...code, code_id: String(code.code_id) }
        const texts = {
          CANNOT_EDIT: t('Редактирование данных недоступно. Обратитесь в службу поддержки.'),
          WRONG_CODE: t('Код введён неверно'),
          CODE_EXPIRED: t('Истёк срок действия кода'),
        }
        const sent = () => profile.updateProfile(request, noInvalidateOptions())
        // With only the reply lost the code is spent: no second try could succeed.
        await attempt(() => acceptSetting(sent(), 'SettingsProfileEdit.EditProfileError', texts), {
          done: async () => hasOwner((await info.lookUp())!, owner),
        })
      },
      { reload: false }, // the page does, together with the customer
    )

  return { codeId, codeText, checkSmsCode, sendEditProfileCode, editProfile }
}
