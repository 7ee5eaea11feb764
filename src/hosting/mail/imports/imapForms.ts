/** What the form for a new import and the dialog for an existing one have in common. */
import { isRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { Form } from '@/uikit/fields/useForm'
import { isEmail, useValidators } from '@/uikit/fields/validators'

export const addressRules = [
  useValidators().validateRequired,
  (address: string) => isEmail(address) || t('Email некорректен'),
]

/** The outside server does not tell which of the two is wrong: the password's refusal stands under the address too. */
export function blameAddressToo(form: Form, error: unknown): never {
  if (isRefusal(error, 'IMAP_AUTH_FAILED')) form.refuse('address', error.message)
  throw error
}
