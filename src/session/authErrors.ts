/** What the customer is told when a sign-in or a switch to another account is refused. */
import { createNamedError, RequestError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import type { AuthErrorStatus, SwitchUserErrorStatus } from '@/service-definitions/auth.v1'
import { settings } from '@/config'

interface Refusal {
  message: string
  /** The message is markup of our own. */
  trustedHtml?: boolean
}

export const maintenanceMessage = () => t('Ведутся технические работы. Вы сможете войти в панель в ближайшее время')

export function describeLoginError(status?: AuthErrorStatus): Refusal {
  switch (status) {
    case 'EMPTY_LOGIN':
    case 'EMPTY_PASSWORD':
      return { message: t('Не заполнены обязательные поля для входа') }
    case 'INCORRECT_CREDENTIALS':
      return { message: `${t('Вы ввели некорректный логин или пароль. Пожалуйста, попробуйте еще раз')}.` }
    case 'IP_BLOCKED':
      return {
        message: `${t('Доступ с Вашего IP-адреса запрещен. Пожалуйста, обратитесь в службу поддержки для решения данного вопроса')}.`,
      }
    case 'INCORRECT_CODE':
      return { message: t('Код аутентификации введён некорректно') }
    case 'CODE_SENT_LIMIT':
      return {
        message: `${t('Превышен лимит отправки сообщений с кодом доступа для этого аккаунта. Свяжитесь с нами, если вы не получили ключ')}.`,
      }
    case 'CODE_INPUT_LIMIT':
      return { message: t('Превышено количество попыток ввода кода, попробуйте через час') }
    case 'ACCOUNT_ON_MAINTANCE':
      return {
        message: `${t('Вход в панель управления недоступен. Выполняется обновление, попробуйте позже')}.`,
      }
    case 'ACCOUNT_DELETED': {
      const link = `<a href="${settings.orderUrl}" target="_blank">${t('зарегистрировать новый аккаунт')}</a>`
      return {
        message: `${t('Аккаунт был удален. Для возобновления пользования услугами Вы можете ')}${link}.`,
        trustedHtml: true,
      }
    }
    case 'EXPIRED_PASSWORD':
      return { message: `${t('Вы ввели устаревший пароль')}.` }
    default:
      return { message: maintenanceMessage() }
  }
}

/** Two HTTP refusals of a sign-in have a meaning of their own; every other failure stays as it is. */
export function mapLoginRequestError(error: unknown) {
  if (!(error instanceof RequestError)) return error
  if (error.statusCode === 429)
    return createNamedError({
      code: 'RATE_LIMITED',
      message: t('Слишком много попыток входа. Попробуйте через 10 минут.'),
    })
  if (error.statusCode === 400)
    return createNamedError({
      code: 'CODE_DESTINATION_NOT_SET',
      message: t(
        'На аккаунте не указана почта, на которую можно отправить код подтверждения. Обратитесь в службу поддержки.',
      ),
    })
  if (error.statusCode === 403)
    console.error(
      '[auth] The sign-in was refused (403). Is `signInToken` in config.js what the back end expects as x-token?',
    )
  return error
}

/** Empty where the screen asks for something further instead of showing a message. */
export function describeSwitchUserError(status?: SwitchUserErrorStatus) {
  switch (status) {
    case 'INTERNAL_ERROR':
      return t('Произошла внутренняя ошибка. Свяжитесь с нами.')
    case 'EMPTY_TARGET_LOGIN':
      return t('Не был передан логин аккаунта для переключения')
    case 'TARGET_FORBIDDEN':
      return t('Переключение на данный аккаунт невозможно')
    case 'TARGET_NOT_FOUND':
      return t('Аккаунт для переключения не существует')
    case 'TARGET_PASSWORD_REQUIRED':
    case 'TARGET_INCORRECT_CODE':
    case 'SENT_LIMIT_REACHED':
    case 'INPUT_LIMIT_REACHED':
    case 'TOKEN_REVOKED':
      return t('Переданы неверные аутентификационные данные')
    case 'TARGET_CODE_REQUIRED':
      return t('Требуется ввести код подтверждения')
    case 'TARGET_ON_MAINTENANCE':
      return `${t('Ведутся технические работы на аккаунте. Переключение невозможно')}.`
    case 'TARGET_DELETED':
      return t('Невозможно переключиться на удаленный аккаунт')
    case 'IP_BLOCKED':
      return t('К сожалению, вход с вашего IP запрещен.')
    default:
      return ''
  }
}
