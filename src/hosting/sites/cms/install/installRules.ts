/** What the installer accepts, told before anything is sent. */
import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'
import { isEmail } from '@/uikit/fields/validators'

const DEFAULT_MIN_LENGTH = 8
const DEFAULT_MAX_LENGTH = 32
const OPENCART_MAX_LENGTH = 20
const PHPBB_MIN_LENGTH = 6
const PHPBB_MAX_LENGTH = 30

export const validateSiteName = (name: string) =>
  /^[a-z\d][a-z\d ]{3,}[a-z\d]$/i.test(name) ||
  t('Имя сайта должно содержать от 5 знаков и может состоять только из латинских букв, цифр и пробелов')

export const validateSiteDescription = (text: string) =>
  !text.endsWith('\\') || `${t('Описание сайта не должно заканчиваться символом')} \\`

export const validateAdminLogin = (login: string) =>
  /^[\w.@-]+$/.test(login) || t('Логин может состоять из латинских букв, цифр и символов . _ - @')

export const validateAdminEmail = (email: string) => isEmail(email) || t('Указанно некорректное имя почтового ящика.')

export const validateDbSuffix = (suffix: string) =>
  /^\w+$/.test(trimmed(suffix)) || t('Имя может состоять из латинских букв, цифр и символа _')

function describePassword(cmsName: string, min: number, max: number) {
  if (cmsName === 'phpshop')
    return {
      hint: t('От {0} знаков (a-z, 0-9, ! @ $ % ^ & * () _ -)', [min]),
      message: t('Пароль может содержать от {0} латинских букв, цифр и символов @ ! $ % ^ & * () _', [min]),
    }
  if (max !== DEFAULT_MAX_LENGTH)
    return {
      hint: t('От {0} до {1} знаков (a-z, 0-9, ! @ $ % ^ & * () _ - +)', [min, max]),
      message: t('Пароль может содержать от {0} до {1} латинских букв, цифр и символов @ ! $ % ^ & * () _ +', [
        min,
        max,
      ]),
    }
  return {
    hint: t('От {0} знаков (a-z, 0-9, ! @ $ % ^ & * () _ - +)', [min]),
    message: t('Пароль может содержать от {0} латинских букв, цифр и символов @ ! $ % ^ & * () _ +', [min]),
  }
}

const lengths = new Map([
  ['opencart', [DEFAULT_MIN_LENGTH, OPENCART_MAX_LENGTH]],
  ['phpbb', [PHPBB_MIN_LENGTH, PHPBB_MAX_LENGTH]],
])

export function adminPasswordRules(cmsName: string) {
  const [min = DEFAULT_MIN_LENGTH, max = DEFAULT_MAX_LENGTH] = lengths.get(cmsName) ?? []
  const { hint, message } = describePassword(cmsName, min, max)
  function validate(password: string) {
    if (password.length > max && max === DEFAULT_MAX_LENGTH) return t('Максимум {0} символов', [max])
    const fits = password.length >= min && password.length <= max
    const isAllowed = /^[\w[\]{}!@#$%^&?*+,.<>`~;:/\\()=-]+$/.test(password) && !password.endsWith('\\')
    return (fits && isAllowed && !(cmsName === 'phpshop' && password.includes('+'))) || message
  }
  return { hint, validate }
}
