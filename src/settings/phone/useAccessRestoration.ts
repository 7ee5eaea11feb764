import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import type { UploadedFile } from '@/core/transport/upload'
import { SecurityServiceHttpClient, type RestorationAttachment } from '@/service-definitions/customerProtected.v1'
import { readPhone } from '@/uikit/fields/typed'
import { createServiceError } from '../createServiceError'
import { sentCodeId, usePhoneVerification } from './usePhoneVerification'

/** These refusals of an order stand under the field for the code. */
const CODE_FIELD_ERROR_CODES: unknown[] = ['WRONG_CODE', 'CODE_EXPIRED']

const toAttachment = ({ source }: UploadedFile, { name, lastModified }: File): RestorationAttachment => ({
  name,
  last_modified: lastModified ? String(lastModified) : '',
  id: source.id?.toString(),
  size: source.size?.toString(),
  hash: source.hash,
  file_name: source.file_name,
  mime_type: source.mime_type,
})

/** For who has lost the account's phone: a new number, a code sent to it, and photos for the provider to check. */
export function useAccessRestoration() {
  const security = createServiceClient(SecurityServiceHttpClient)
  const { codeId, codeText, typedCode, checkSmsCode } = usePhoneVerification()

  /** Whether there is an order already. */
  const checkSelfieLimits = async () =>
    Boolean((await security.checkAccessRestorationOrder({}, freshReadOptions())).exists)

  async function sendSelfieCode(phone: string) {
    const reply = await security.sendAccessRestorationCode({ new_phone: readPhone(phone) }, noInvalidateOptions())
    codeId.value = sentCodeId('SettingsSelfie.SendSelfieCodeError', reply)
  }

  /** `uploads` and `files` go in step. */
  async function createSelfie(phone: string, uploads: UploadedFile[], files: File[]) {
    if (!codeId.value) return
    const attach = uploads.map((upload, index) => toAttachment(upload, files[index]!))
    const order = { new_phone: readPhone(phone), ...typedCode(), attach }
    const texts = {
      WRONG_CODE: t('Код введён неверно'),
      CODE_EXPIRED: t('Истёк срок действия кода'),
      ORDER_ALREADY_EXISTS: t('Заявка уже существует'),
      INVALID_PHONE: t('Невалидный номер телефона'),
    }
    const send = () =>
      accept(security.createAccessRestorationOrder(order, noInvalidateOptions()), 'success', (error) => {
        const field = CODE_FIELD_ERROR_CODES.includes(error?.code) ? 'code' : undefined
        return createServiceError('SettingsSelfie.CreateSelfieError', texts, error, field)
      })
    // There was no order when the form was shown, so one that exists now is this one.
    await attempt(send, { done: checkSelfieLimits })
  }

  return { codeId, codeText, checkSmsCode, checkSelfieLimits, sendSelfieCode, createSelfie }
}
