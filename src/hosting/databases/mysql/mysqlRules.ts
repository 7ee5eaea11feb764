/** What the service accepts, told before anything is sent. */
import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'
import { isIpv4, isIpv6Address } from '@/uikit/fields/validators'

/** Hosting login, underscore and suffix together. */
export const databaseNameMaxLength = 16
const commentMaxLength = 255

export const localHost = 'localhost'
export const anyHost = '%'

export const passwordRuleText = () =>
  t(
    'Пароль должен содержать от 6 до 30 символов и состоять из латинских букв разного регистра, а также цифр или спецсимволов',
  )
export const hostRuleText = () => t('Необходимо указать корректный IP, домен или слово localhost')

const isHost = (host: string) =>
  [localHost, anyHost].includes(host) || /^([\w-]+\.)+[a-z0-9-]+$/i.test(host) || isIpv4(host) || isIpv6Address(host)

export const useMysqlValidators = () => ({
  /** Whether it is strong enough, the back end says. */
  mysqlValidatePassword: (password: string) => /^[!-~\s]{6,30}$/.test(password) || passwordRuleText(),
  mysqlValidateComment: (comment: string) =>
    comment.length <= commentMaxLength ||
    t('Поле должно содержать не более {0} {1}', [commentMaxLength, t('символа|символов|символов', commentMaxLength)]),
  mysqlValidateHost: (host: string) => isHost(trimmed(host)) || hostRuleText(),
})
