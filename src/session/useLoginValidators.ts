import { t } from '@/core/text/i18n'
import { useValidators } from '@/uikit/fields/validators'

const allowedLogin = /^[\w.\-,"\s]{2,16}$/
const allowedPassword = /^[^]{8,64}$/

/** Rules of the sign-in forms, and of the account's new passwords: true, or what is wrong. */
export function useLoginValidators() {
  const { validateEdges } = useValidators()
  return {
    validateLogin(login: string) {
      const typed = login.trim()
      if (!typed) return t('Логин не должен быть пустым')
      return allowedLogin.test(typed) || t('От 2 до 16 символов, только английские буквы, цифры и символы . - _ ')
    },
    validatePassword: (password: string) =>
      allowedPassword.test(password)
        ? validateEdges(password)
        : t('От 8 до 64 символов, только буквы, цифры и спецсимволы'),
    validateEqualPasswords: (passwords: string[]) =>
      passwords.every((password) => password === passwords[0]) || t('Пароли должны совпадать.'),
  }
}
