import { t } from '@/core/text/i18n'
import { useValidators } from '@/uikit/fields/validators'

const [shortest, longest] = [8, 63]
const symbols = '!";%^&*@()#_+-'

export const VPS_PASSWORD_PATTERN = new RegExp(
  `^(?=.*[A-Z])(?=.*[a-z])(?=.*\\d)(?=.*[${symbols}])[A-Za-z\\d${symbols}]{${shortest},${longest}}$`,
)

/** For the root password, and for those of installed software. */
export const serverPasswordRules = [
  useValidators().validateRequired,
  (value: string) =>
    VPS_PASSWORD_PATTERN.test(value.trim()) ||
    t(
      'Пароль должен содержать латинские буквы разных регистров, цифры и\u00A0спецсимволы, а\u00A0также содержать от\u00A0{0}\u00A0до\u00A0{1}\u00A0символов',
      [shortest, longest],
    ),
]
