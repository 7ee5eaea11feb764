/** What the service accepts of a new account, told before anything is sent. */
import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'
import { useValidators } from '@/uikit/fields/validators'

/** Hosting login, underscore and suffix together. */
export const loginMaxLength = 32
export const passwordMaxLength = 30

const { validateRequired } = useValidators()

export const validateSuffix = (suffix: string) =>
  /^[a-z\d]+$/i.test(trimmed(suffix)) || t('Можно использовать только английские буквы и цифры')

const passwordPattern = /^(?=.*[a-z])(?=.*[A-Z])(?=.*\d)(?=.*[!\\";%^&*@()#\-_+])[a-zA-Z\d!\\";%^&*@()#\-_+]{6,64}$/

export function validateFtpPassword(password: string) {
  const filled = validateRequired(password)
  if (filled !== true || passwordPattern.test(password)) return filled
  return t(
    'Пароль должен содержать от 6 до 64 символов и содержать латинские буквы разного регистра, цифры и спецсимволы ({0})',
    ['!\\";%#@^&*_()-+'],
  )
}

/** A pasted path may name the account's root in its own way, and bring blanks along. */
export const readHome = (typed: string) => `/${trimmed(typed).replace(/^[\s/]*(?:~(?=\/|$))?\/*/, '')}`

const serviceDirectories = ['/.zorun', '/.service']

export const isHomeAllowed = (path: string) =>
  /^(\/[\w.!-]*)+$/.test(path) && !path.includes('..') && !serviceDirectories.includes(path)
