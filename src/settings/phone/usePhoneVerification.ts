import { ref } from 'vue'
import { createNamedError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  PhoneVerificationServiceHttpClient,
  ProfileServiceHttpClient,
} from '@/service-definitions/customerProtected.v1'
import { readCode, readPhone } from '@/uikit/fields/typed'
import { acceptSetting, createServiceError } from '../createServiceError'

export const SMS_CODE_LENGTH = 8

interface SendCodeReply {
  success?: { code_id?: number | string }
  error?: { code?: string; message?: string }
}

/** The id of the code that was sent. Without one no code could ever be checked: that is a failure too. */
export function sentCodeId(errorName: string, { success, error }: SendCodeReply, field?: string) {
  const id = Number(success?.code_id)
  if (id) return id
  if (error?.code === 'PHONE_CHANGE_FORBIDDEN') {
    // Shown as a toast, which can hold the link.
    const message = t("Данное действие невозможно. Обратитесь в <a href='/support'>техническую поддержку</a>")
    throw createNamedError({ name: errorName, code: error.code, message, trustedHtml: true })
  }
  const texts = {
    HOURLY_LIMIT_EXCEEDED: t('Превышен лимит отправок кода. Повторите попытку через час.'),
    DAILY_LIMIT_EXCEEDED: t('Превышен лимит отправок кода. Повторите попытку через сутки.'),
    INVALID_PHONE: t('Невалидный номер телефона'),
  }
  throw createServiceError(errorName, texts, error, field)
}

/** One form's codes by SMS. Refusals name the fields "phone" and "code". */
export function usePhoneVerification() {
  const phones = createServiceClient(PhoneVerificationServiceHttpClient)
  /** Absent until a code has been sent. */
  const codeId = ref<number>()
  const codeText = ref('')
  /** The typed code in the form that requests take. */
  const typedCode = () => ({ code_id: String(codeId.value), code_text: codeText.value })

  const sendChangePhoneCode = (phone: string) =>
    acceptSetting(
      phones.sendChangeVerificationCode({ new_phone: readPhone(phone) }, noInvalidateOptions()),
      'SettingsPhone.SendChangePhoneCodeError',
      {
        RATE_LIMITED: t('Превышен лимит отправки подтверждений, попробуйте через час'),
        SAME_PHONE: t('Новый телефон совпадает со старым'),
        CANNOT_CHANGE_FROM_SLAVE_ACCOUNT: t('Используется не основной аккаунт'),
        FREE_HOSTING: t('Недоступно для бесплатного хостинга'),
        INVALID_PHONE: t('Невалидный номер телефона'),
      },
    )

  const changePhone = (oldPhoneCode: string, newPhoneCode: string) =>
    acceptSetting(
      phones.confirmPhoneChange(
        { old_phone_code: readCode(oldPhoneCode), new_phone_code: readCode(newPhoneCode) },
        noInvalidateOptions(),
      ),
      'SettingsPhone.ChangePhoneError',
      {
        WRONG_CODE: t('Некорректный код подтверждения'),
        RATE_LIMITED: t('Превышен лимит проверки подтверждений, попробуйте через час'),
      },
    )

  async function sendAddPhoneCode(phone: string) {
    const reply = await phones.sendCreateVerificationCode({ new_phone: readPhone(phone) }, noInvalidateOptions())
    codeId.value = sentCodeId('SettingsPhone.SendAddPhoneCodeError', reply, 'phone')
  }

  async function checkSmsCode() {
    if (!codeId.value) return
    const profile = createServiceClient(ProfileServiceHttpClient)
    const texts = {
      WRONG_CODE: t('Код введён неверно, попробуйте ещё раз'),
      CODE_EXPIRED: t('Истёк срок действия кода'),
      HOURLY_LIMIT_EXCEEDED: t('Превышен лимит проверок кода. Повторите попытку через час.'),
      DAILY_LIMIT_EXCEEDED: t('Превышен лимит проверок кода. Повторите попытку через сутки.'),
    }
    const request = profile.checkVerificationCode(typedCode(), noInvalidateOptions())
    await acceptSetting(request, 'SettingsPhone.CheckSmsCodeError', texts, 'code')
  }

  async function addPhone(phone: string) {
    if (!codeId.value) return
    const texts = {
      WRONG_CODE: t('Код введён неверно'),
      CODE_EXPIRED: t('Истёк срок действия кода'),
      PHONE_ALREADY_ADDED: t('Телефон уже добавлен'),
      INVALID_PHONE: t('Невалидный номер телефона'),
    }
    const request = phones.confirmCreatePhone({ new_phone: readPhone(phone), ...typedCode() }, noInvalidateOptions())
    await acceptSetting(request, 'SettingsPhone.AddPhoneError', texts, 'code')
  }

  return { codeId, codeText, typedCode, sendChangePhoneCode, changePhone, sendAddPhoneCode, checkSmsCode, addPhone }
}

export const validateSmsCode = (code: string) => code.length === SMS_CODE_LENGTH || t('Неверный код')
