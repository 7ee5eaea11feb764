import { t } from '@/core/text/i18n'

const allowedLogin = /^[\w.\-,"\s]{2,16}$/
const allowedPassword = /^[^]{8,64}$/

/** Rules of the sign-in forms: true, or what is wrong. */
export function useLoginValidators() {
  return {
    validateLogin(login: string) {
      const typed = login.trim()
      if (!typed) return t('Логин не должен быть пустым')
      return allowedLogin.test(typed) || t('От 2 до 16 символов, только английские буквы, цифры и символы . - _ ')
    },
    validatePassword: (password: string) =>
      allowedPassword.test(password.trim()) || t('От 8 до 64 символов, только буквы, цифры и спецсимволы'),
    validateEqualPasswords: (passwords: string[]) =>
      passwords.every((password) => password.trim() === passwords[0]?.trim()) || t('Пароли должны совпадать.'),
  }
}
