/** The values of a software's fields: how they start, and what is said of wrong ones. */
import { t } from '@/core/text/i18n'
import { inLanguage } from '@/core/text/inLanguage'
import type { VariableError } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import type { Rule } from '@/uikit/fields/formField'
import { generatePassword } from '@/uikit/fields/passwords'
import type { Form } from '@/uikit/fields/useForm'
import { isEmail, useValidators } from '@/uikit/fields/validators'
import { serverPasswordRules } from '../../access/serverPassword'
import { SoftwareFieldType, type SoftwareEntry, type SoftwareField } from '../software'

export type Variables = Record<string, string>

function initialValue({ type, common, auto_generated }: SoftwareField) {
  if (common.default_value) return common.default_value
  if (type === SoftwareFieldType.Email) return useCustomerStore().customer.getContMail() ?? ''
  return type === SoftwareFieldType.Password && auto_generated ? generatePassword(8, 'hard') : ''
}

/** `given`: what the customer has entered before; an empty text counts too. */
export const initialSoftwareVariables = (software?: SoftwareEntry, given: Variables = {}): Variables =>
  Object.fromEntries(
    (software?.fields ?? []).map((field) => [
      field.common.variable,
      given[field.common.variable] ?? initialValue(field),
    ]),
  )

/** Its name in the form: a variable may be called as one of the screen's own fields. */
export const variableFieldName = (variable: string) => `variable:${variable}`

/** Puts what the back end has found under the fields. False when nothing could be shown: the screen has to say it then. */
export const showVariableErrors = (form: Form, errors: VariableError[] = []) =>
  errors
    .map((error) =>
      form.refuse(variableFieldName(error.variable), inLanguage(error, 'error_text') || t('Не верно введенные данные')),
    )
    .includes(true)

/** The back end writes patterns in a dialect of its own. One that we can't read is left to its own check. */
function matches(pattern: string, value: string) {
  try {
    return new RegExp(pattern, 'u').test(value)
  } catch {
    return true
  }
}

/** The rules of a field that is typed in: text, email or password. */
export function rulesOf({ type, common }: SoftwareField): Rule[] {
  const { validateRequired } = useValidators()
  if (type === SoftwareFieldType.Password) return serverPasswordRules
  if (type === SoftwareFieldType.Email)
    return [validateRequired, (value: string) => isEmail(value.trim()) || t('Указан некорректный email')]
  const complaint = () => inLanguage(common, 'validation_error_text').replace('&mdash;', '—') || t('Поле невалидно')
  return [validateRequired, (value: string) => matches(common.validation_regex ?? '', value.trim()) || complaint()]
}
