/** What the registries take as a person's data. Each rule looks at the trimmed text. */
import { t } from '@/core/text/i18n'
import { isInn, isIntegerString } from '@/uikit/fields/validators'

const minLength = 2
const maxLength = 255
const ofCharacters = (count: number) => [count, t('символа|символов|символов', count)]

export function validateLength(value: string) {
  const { length } = value.trim()
  if (length < minLength) return t('Поле должно содержать не менее {0} {1}', ofCharacters(minLength))
  return length <= maxLength || t('Поле должно содержать не более {0} {1}', ofCharacters(maxLength))
}

const matching = (pattern: RegExp, message: () => string) => (value: string) => pattern.test(value.trim()) || message()

export const validateLetters = matching(/^[\p{L}\s.-]+$/u, () => t('Допускаются только буквы и символы - .'))
export const validateLatinLetters = matching(/^[a-z\s.-]+$/i, () =>
  t('Допускаются только символы латинского алфавита и - .'),
)
export const validateLettersAndDigits = matching(/^[\p{L}\d\s.-]+$/u, () =>
  t('Допускаются только буквы, цифры и символы - .'),
)
export const validateLatinLettersAndDigits = matching(/^[a-z\d\s.-]+$/i, () =>
  t('Допускаются только символы латинского алфавита, цифры и - .'),
)
/** An address or a company's name can't do without commas, quotes and the like. */
export const validateLatinLine = (value: string) => validateLatinLettersAndDigits(value.replace(/[,"'/()&!#]/g, ''))

export const validateEmail = matching(/^\w[\w.-]*@[a-zа-я\d][a-zа-я\d.-]*\.[a-zа-я]{2,9}$/i, () =>
  t('Email некорректен'),
)
export const validatePhoneNumber = matching(/^\+\d{1,5}\s?\d{1,6}\s?\d{4,8}$/, () => t('Некорректный номер телефона'))
export const validateDate = matching(/^\d{2}\.\d{2}\.\d{4}$/, () => t('Неправильная дата'))
export const validateRuPostalCode = matching(/^\d{6}$/, () => t('Почтовый индекс должен состоять из 6 цифр'))

const passportFormats: Partial<Record<string, RegExp>> = {
  RU: /^\d{4}\s\d{6}$/,
  UA: /^([a-zа-яё]{2}\s\d{6}|\d{9})$/i,
  CZ: /^\d{6,7}$/,
  BY: /^[a-z]{2}\s\d{7}$/i,
  LT: /^[a-z]{3}\s\d{8}$/i,
  MD: /^([a-z]\s\d{7,8}|[a-z]{2}\s\d{7})$/i,
}
export const validatePassportNumber = (country: string) =>
  matching(passportFormats[country] ?? /^[a-z\d\s]{1,15}$/i, () => t('Неправильный формат паспорта'))

export const validateCompanyTaxpayerNumber = (country: string) => (value: string) => {
  const number = value.trim()
  if (!isIntegerString(number)) return t('Допускаются только цифры')
  if (country !== 'RU') return true
  if (number.length !== 10) return t('ИНН должен содержать 10 цифр')
  return (
    isInn(number) || t('Контрольная сумма ИНН не сходится. ') + t('Пожалуйста, проверьте корректность введенного ИНН')
  )
}
