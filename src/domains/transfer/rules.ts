import { t } from '@/core/text/i18n'
import { withoutMarks } from '@/uikit/fields/typed'
import { toShownName } from '../domainRules'

/** Copied from a letter. */
export const readAuthCode = (typed: string) => withoutMarks(typed).trim()

export const validateAuthCode = (typed: string) =>
  /^[ -~]{6,32}$/.test(readAuthCode(typed)) ||
  t('Допускаются буквы латинского алфавита, цифры, пробел, любые печатные символы. От 6 до 32 символов. Например: ') +
    'k7Qm2xVb9RtL4sD'

const letter = '[a-z\\dа-яёіјғҕҗҙҡңҥҫүһӏәӗӝӟӥӧөӱӳӵӹ]' // ru only
const domainName = new RegExp(`^(${letter}((${letter}|-){0,65}${letter})?\\.)+${letter}{2,15}/?$`, 'i')

/** In either spelling. */
export const isTransferableName = (entry: string) => domainName.test(toShownName(entry))

export function validateTransferList(entries: string[]) {
  if (!entries.length) return t('Поле обязательно для заполнения')
  return entries.every(isTransferableName) || t('Некорректный домен')
}
