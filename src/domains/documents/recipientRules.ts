/** The post takes names and addresses in Russian only. */
import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'

const russianWords = /^[а-яё\s]+$/i // ru only
const address = /^[а-я][а-я\d\s,./-]*[а-я\d]$/i // ru only
export const sampleAddress = 'Москва, ул. Солнечная, д.1, кв.2' // ru only

const allOf = (...verdicts: (true | string)[]) => verdicts.filter((verdict) => verdict !== true).join(' ') || true

export const validateRecipientName = (name: string) =>
  allOf(
    /^\S+\s+\S{2}/.test(trimmed(name)) || t('ФИО владельца должно содержать не менее двух слов.'),
    russianWords.test(name) || t('Строка может содержать только русские буквы.'),
  )

export const validatePostcode = (code: string) =>
  allOf(
    /^\d+$/.test(code) || t('Допускаются только цифры'),
    code.length === 6 || t('Почтовый индекс должен состоять из 6 цифр'),
  )

export function validatePostAddress(typed: string) {
  const text = trimmed(typed)
  if (text.length < 15) return t('Почтовый адрес не может быть короче 15 символов')
  return address.test(text) || `${t('Почтовый адрес должен соответствовать формату')}: ${sampleAddress}`
}
