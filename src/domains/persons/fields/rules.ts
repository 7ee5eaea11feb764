/** What the registries take as a person's data. Each rule looks at the text as it will be sent. */
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { readLine, withoutMarks } from '@/uikit/fields/typed'
import { isEmail, isInn, isIntegerString, isPhone } from '@/uikit/fields/validators'

const minLength = 2
const maxLength = 255
/**
 * The pair fills {0} and {1} of the messages below: the number, then the noun in the form that t
 * picks for it.
 */
const ofCharacters = (count: number) => [count, t('символа|символов|символов', count)]

/**
 * Like the other rules for a single field, it gives true for a good value and the message for a
 * bad one. The ends are trimmed before counting, so a lone space has length 0 and fails. Both
 * bounds belong to the range: 2 and 255 characters pass.
 */
export function validateLength(value: string) {
  const { length } = value.trim()
  if (length < minLength) return t('Поле должно содержать не менее {0} {1}', ofCharacters(minLength))
  return length <= maxLength || t('Поле должно содержать не более {0} {1}', ofCharacters(maxLength))
}

/**
 * The message is a function, so t runs when a value fails and not once when the module loads. The
 * patterns carry no g flag: with it, test would remember its position between calls and give
 * changing answers.
 */
const matching = (pattern: RegExp, message: () => string) => (value: string) =>
  pattern.test(readLine(value)) || message()

/**
 * \p{M} lets in letters typed as a base plus a combining mark. The + makes an empty text fail, so
 * an optional field needs unlessEmpty around the rule.
 */
export const validateLetters = matching(/^[\p{L}\p{M}\s.'’ʼ-]+$/u, () => t('Допускаются только буквы и символы - .'))
export const validateLatinLetters = matching(/^[a-z\s.'-]+$/i, () =>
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

export const validateEmail = (value: string) => isEmail(value.trim()) || t('Email некорректен')
/** Without what stands between the digits: there are many dashes. */
export const joinPhone = (typed: string) => withoutMarks(typed).replace(/[\s()\p{Pd}]/gu, '')
export const validatePhoneNumber = (value: string) => isPhone(value) || t('Некорректный номер телефона')
/** dd.MM.yyyy, and a day that the calendar has; 0201 is a slip and no year. */
export function validateDate(value: string) {
  // 31.12.2024 is turned round to 2024-12-31 and then formatted back. The pattern fixes the shape
  // and a year from 1900 to 2999. The comparison catches what the pattern can't: no real date
  // reads 31.02.2024 when it is formatted.
  const typed = value.trim()
  const stored = typed.split('.').toReversed().join('-')
  return (
    (/^\d\d\.\d\d\.(19|2\d)\d\d$/.test(typed) && formatDate(stored, 'dd.MM.yyyy') === typed) || t('Неправильная дата')
  )
}
export const validateRuPostalCode = matching(/^\d{6}$/, () => t('Почтовый индекс должен состоять из 6 цифр'))

/**
 * Passports of any country: a foreigner's address tells nothing of his. Digits alone are counted, since one is easily
 * missed.
 */
export const validatePassportNumber = matching(/^(\d{4}\s?\d{6}|\d{6,9}|(?=.*[a-zа-яё])[a-zа-яё\d\s]{1,15})$/i, () =>
  t('Неправильный формат паспорта'),
)

/**
 * Takes the length, then the country, then the value. The order of the checks decides which
 * message is shown: letters are reported before a wrong length, and the checksum is tried last, on
 * a number of the right length.
 */
const validateTaxpayerNumber = (length: number, wrongLength: () => string) => (country: string) => (value: string) => {
  const number = value.trim()
  if (country !== 'RU') return true // "DE123456789"
  if (!isIntegerString(number)) return t('Допускаются только цифры')
  if (number.length !== length) return wrongLength()
  // The + binds tighter than ||, so both sentences make up one message.
  return (
    isInn(number) || t('Контрольная сумма ИНН не сходится. ') + t('Пожалуйста, проверьте корректность введенного ИНН')
  )
}
export const validateCompanyTaxpayerNumber = validateTaxpayerNumber(10, () => t('ИНН должен содержать 10 цифр'))
export const validatePersonTaxpayerNumber = validateTaxpayerNumber(12, () => t('ИНН для ИП должен содержать 12 цифр'))

/** The rule holds once something is typed. */
export const unlessEmpty = (rule: (value: string) => string | boolean) => (value: string) =>
  !value.trim() || rule(value)

export const validateNoBackslash = (value: string) => !value.includes('\\') || t("Использование символа '\\' запрещено")

/**
 * For RU nine digits are the least and there is no upper bound. For other countries only a
 * backslash is refused.
 */
export const validateKpp = (country: string) => (value: string) =>
  country === 'RU' && !/^\d{9,}$/.test(value.trim())
    ? t('Длина КПП не должна быть менее 9 знаков')
    : validateNoBackslash(value)

/**
 * The pattern isn't anchored: one Cyrillic letter anywhere is enough.
 */
export const validateRussianLetters = matching(/[а-яё]/i, () => t('Строка должна включать в себя русские буквы'))

/** All that is wrong with the name; nothing for a good one. */
export function validateOrganizationName(name: string) {
  // The checks add up instead of stopping at the first: ООО_Ромашка gets three faults, for the
  // underscore twice and for being one word.
  const faults: string[] = []
  if (!/^[а-яё\d.,\s&"!-]+$/i.test(name))
    faults.push(`${t('Допускаются только русские буквы, цифры и символы')} . - , ! & "`)
  // While «» are present, the fault about two words is held back.
  if (/[«»]/.test(name)) faults.push(`${t('В качестве кавычек необходимо использовать символ')} "`)
  else if (!/.\s./.test(name)) faults.push(t('Наименование организации должно состоять как минимум из двух слов'))
  // The first pattern takes a tab as white space, so a tab is caught only here.
  if (/[\t/\\?_]/.test(name))
    faults.push(`${t('Символы табуляции')}, \\, /, ? ${t('и')} _  ${t('недоступны в этом поле')}`)
  return faults
}
/**
 * A good name gives an empty list, which joins to '' and so falls through to true.
 */
export const validateCompanyName = (country: string) => (value: string) =>
  country !== 'RU' || validateOrganizationName(value.trim()).join('; ') || true

const inFormat = (example: string) => () => t('Укажите в формате {0}', [example])
/**
 * A kind without an entry here is checked for a backslash only. The class for MLTR_ID covers
 * printable ASCII except < and >, and Cyrillic letters.
 */
const documentNumberRules: Partial<Record<string, (value: string) => string | boolean>> = {
  RF_PASSPORT: matching(/^\d{4}\s\d{6}$/, inFormat('1234 123456')),
  FRGN_PASS: matching(/^\d{2}\s\d{7}$/, inFormat('12 1234567')),
  MLTR_ID: matching(/^[ -;=?-~а-яё]{2}\s\d{6,7}$/i, () =>
    t('Укажите в формате {0} или {1}', ['AA 123456', 'AA 1234567']),
  ),
}
/** Series and number as one text. */
export const validateIdDocumentNumber = (kind: string, value: string) =>
  (documentNumberRules[kind] ?? validateNoBackslash)(value)

export function validateIdDocumentText(kind: string, value: string) {
  if (!value.trim()) return true
  if (!/^[\p{L}\s!-~№«»–—]+$/u.test(value)) return t('Допускаются только буквы, цифры и стандартные печатные символы')
  // For these two kinds at least one Cyrillic letter is needed on top: "ABC 12" passes for MLTR_ID
  // and fails for RF_PASSPORT.
  return !['RF_PASSPORT', 'FRGN_PASS'].includes(kind) || validateRussianLetters(value)
}
