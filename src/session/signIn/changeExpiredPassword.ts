import { map } from 'rxjs'
import { t } from '@/core/text/i18n'
import { AjaxJClient } from '@/core/transport/panelClient'

function describe(code?: number) {
  switch (code) {
    case -31:
      return t('Новый пароль должен отличаться от старого')
    case -30:
      return t('Этот пароль уже был использован ранее')
    case 10001:
      return t('Вы ввели некорректный логин. Пожалуйста, попробуйте еще раз')
    default:
      return t('Неизвестная ошибка')
  }
}

/** Gives what is wrong with the new password, or nothing if it is in force. */
export const changeExpiredPassword = (login: string, old_password: string, new_password: string) =>
  new AjaxJClient()
    .request<{ error?: boolean; code?: number }>('/login?ajaxj&method=ajaxj_change_expired_password', {
      login: login.trim().toLowerCase(),
      old_password,
      new_password,
    })
    .pipe(map(({ error, code }) => (error ? describe(code) : undefined)))
