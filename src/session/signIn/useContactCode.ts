import { ref } from 'vue'
import { t } from '@/core/text/i18n'
import { useService } from '@/core/services'
import { CheckCodeError, LegacyLoginService } from '../legacyLogin'

export const contactCodeLength = 8

/** A code that proves that one of the account's contacts is the customer's: what is typed, and what is wrong with it. */
export function useContactCode() {
  const service = useService(LegacyLoginService)

  const code = ref('')
  /** The id of the code that was sent last; 0 before. */
  const codeId = ref(0)
  const codeError = ref('')

  /** A half-typed code is wrong without asking; each question counts towards the server's limit. */
  function isComplete() {
    if (code.value.length === contactCodeLength) return true
    codeError.value = t('Неверный код')
    return false
  }
  const check = (login: string) => service.checkCode({ login, codeId: codeId.value, code: code.value })

  function explainCheck(error: unknown) {
    if (error instanceof CheckCodeError && (error.codeIsCheckCodeWrongCode || error.codeIsCheckCodeTimeExpired))
      codeError.value = error.message
    else throw error
  }
  return { service, code, codeId, codeError, isComplete, check, explainCheck }
}
