import { t } from '@/core/text/i18n'
import { readCode } from '@/uikit/fields/typed'
import { isAccountNumber, isBik, isBillingEmail, isPhone } from '@/uikit/fields/validators'

type TextRule = (text: string) => true | string

/** Passes an empty field, and judges any other without the blanks around it. */
export const optional =
  (rule: TextRule): TextRule =>
  (text) =>
    !text.trim() || rule(text.trim())

export const validateOrganizationPhone: TextRule = (phone) =>
  isPhone(phone) || t('Введите номер в формате +79991234567')

export const validatePostalAddress = optional(
  (address) => /^\d{6}[\s,]/.test(address) || t('Начало - почтовый индекс (6 цифр)'),
)

export const validateOgrn = optional((ogrn) => {
  if (/\D/.test(readCode(ogrn))) return t('ОГРН состоит из цифр')
  return /^[1235]/.test(ogrn) || t('Неправильный номер ОГРН')
})

export const validateBik = optional((bik) => isBik(bik) || t('Поле должно содержать 9 цифр'))

export const validateOkved: TextRule = (okved) => okved.trim() !== '' || t('Заполните поле')

export const validateAccount = optional((account) => isAccountNumber(account) || t('Поле должно содержать 20 цифр'))

export const validateBillingEmail = optional(
  (email) => isBillingEmail(email) || t('Пожалуйста, введите корректный e-mail'),
)
