import { t } from '@/core/text/i18n'
import { toShownName } from '../domainRules'

export const validateAuthCode = (code: string) =>
  /^[ -~]{6,32}$/.test(code.trim()) ||
  t('Допускаются буквы латинского алфавита, цифры, пробел, любые печатные символы. От 6 до 32 символов. Например: ') +
    'k7Qm2xVb9RtL4sD'

const letter = '[a-z\\dа-яёіјғҕҗҙҡңҥҫүһӏәӗӝӟӥӧөӱӳӵӹ]' // ru only
const domainName = new RegExp(`^(${letter}((${letter}|-){0,65}${letter})?\\.)+${letter}{2,15}/?$`, 'i')

/** Judges a name in either spelling, Cyrillic or "xn--". */
export const isTransferableName = (entry: string) => domainName.test(toShownName(entry))

export function validateTransferList(entries: string[]) {
  if (!entries.length) return t('Поле обязательно для заполнения')
  return entries.every(isTransferableName) || t('Некорректный домен')
}
