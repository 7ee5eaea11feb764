/** What the access services answer, in words. */
import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

export const addIpErrorMessages = (ip: string): RefusalTable<string> => ({
  INVALID_IP: { text: t('Невалидный IP-адрес'), field: 'ip' },
  IP_ALREADY_IN_ALLOWED_LIST: { text: t('Адрес {0} уже добавлен в список разрешенных', [ip]), field: 'ip' },
  IP_ALREADY_IN_BLOCKED_LIST: { text: t('Адрес {0} уже добавлен в список запрещенных', [ip]), field: 'ip' },
})

export const apiAccessErrorMessages = () => ({
  WRONG_PASSWORD: t('Текущий пароль аккаунта введён неверно'),
  INVALID_PASSWORD_FORMAT: t('Такой пароль для API не подходит'),
  CANNOT_CHANGE_FROM_SLAVE_ACCOUNT: t('Чтобы изменить это, войдите в аккаунт с его собственным логином и паролем'),
})

export function tellIpAdded(ip: string, isBlack: boolean) {
  const message = isBlack
    ? t('Адрес {0} успешно добавлен в список запрещенных', [ip])
    : t('Адрес {0} успешно добавлен в список разрешенных', [ip])
  showNotification({ type: 'success', message })
}
