/** What the registrar takes in the older record, where that differs from a registrant's rules. */
import { t } from '@/core/text/i18n'
import { validateCompanyTaxpayerNumber, validateNoBackslash, validateRussianLetters } from '../../persons/fields/rules'
import { getPassportMask } from '../../persons/passportMasks'

export const validateAdministratorInn = (country: string) => (value: string) =>
  value.trim() ? validateCompanyTaxpayerNumber(country)(value) : t('ИНН для юр. лица обязателен')

const passportFormats: Partial<Record<string, RegExp>> = {
  RU: /^(\d{4}\s\d{6}|(?=.*[a-z])[a-z\d\s]{1,15})$/i, // or a foreigner's, who lives here
  UA: /^([a-zа-я]{2}\s\d{6}|\d{9})$/i,
  BY: /^[a-z]{2}\s\d{7}$/i,
  KZ: /^.{1,14}$/,
  CZ: /^\d{6,7}$/,
  MD: /^[a-z]{1,2}\s\d{7,8}$/i,
  LT: /^([a-z]|[a-z]{3})\s\d{8}$/i,
}
export const validateAdministratorIdNumber = (country: string) => (value: string) =>
  passportFormats[country]?.test(value) === false
    ? t('Укажите в формате {0}', [getPassportMask(country).tip])
    : validateNoBackslash(value)

/** Many have no patronymic, or letters that Russian lacks. */
export const validateAdministratorFullName = (country: string) => (value: string) => {
  const name = value.trim()
  const faults: string[] = []
  if (!/^[\p{L}.,\s'-]+$/u.test(name)) faults.push(`${t('Допускаются только буквы и символы')} . - , '`)
  if (country === 'RU' && !/^\S+\s+\S{2,}/.test(name))
    faults.push(t('ФИО владельца должно содержать не менее двух слов.'))
  return faults.join('; ') || true
}

export const validateAdministratorIdIssuedBy = (country: string) => (value: string) =>
  value.trim().length < 10
    ? t('Строка должна содержать не менее 10 символов')
    : country !== 'RU' || validateRussianLetters(value)
