import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CreateSnapshotCode, RestoreFileCode, RestoreSnapshotCode } from '@/service-definitions/vps.v1'
import type { CheckBackupCode } from '@/service-definitions/vpsProtected.v1'

/** A table, and the text for every other code. */
type WithFallback<Code extends string> = [RefusalTable<Code | 'INTERNAL_ERROR'>, string]

export const backupRefusals = {
  /** INSUFFICIENT_FUNDS is answered with the payment dialog. */
  createSnapshot(): RefusalTable<CreateSnapshotCode | 'INTERNAL_ERROR'> {
    const because = (advice: string) => ({ text: t('Не удалось создать снапшот'), advice })
    return {
      ALREADY_CREATING: t(
        'Операция недоступна в данный момент. Дождитесь завершения создания снапшота и повторите попытку',
      ),
      UNSUITABLE_VPS_STATUS: because(t('Сервер недоступен для данной операции')),
      SERVICE_UNAVAILABLE: t('Создание снапшотов временно недоступно'),
      INTERNAL_ERROR: because(t('Внутренняя ошибка сервера')),
    }
  },
  restoreSnapshot(): WithFallback<RestoreSnapshotCode> {
    const because = (reason: string) => `${t('Не удалось восстановить снапшот')}\n${reason}`
    const table = {
      CONFIGURATION_NOT_ENOUGH: because(t('Конфигурации сервера недостаточно для этого снапшота')),
      SNAPSHOT_NOT_DONE: t('Снапшот еще не создан'),
      UNSUITABLE_VPS_STATUS: because(t('Сервер недоступен для данной операции')),
      REGION_MISMATCH: t('Снапшот не найден в указанном регионе'),
    }
    return [table, because(t('Внутренняя ошибка сервера'))]
  },
  removeSnapshot: (): WithFallback<'SNAPSHOT_NOT_DONE' | 'SNAPSHOT_IS_RESTORING'> => [
    {
      SNAPSHOT_NOT_DONE: t('Удалить снапшот пока он создается невозможно'),
      SNAPSHOT_IS_RESTORING: t('Нельзя удалить снапшот во время восстановления'),
    },
    `${t('Не удалось удалить снапшот')}\n${t('Внутренняя ошибка сервера')}`,
  ],
  restoreFiles: (): RefusalTable<RestoreFileCode | 'INTERNAL_ERROR'> => ({
    INVALID_MODE: t('Выбран некорректный режим восстановления'),
    INVALID_PATH_LIST: t('Некорректный список директорий'),
    ALREADY_RESTORING: t('Восстановление уже запущено'),
    INVALID_TARGET: t('Выбрана некорректная цель восстановления'),
    REGION_MISMATCH: t('Выбран некорректный регион'),
    LIVE_RESTORE_WITHOUT_PUBLIC_IP_NOT_SUPPORTED: t('Восстановление без остановки сервера требует публичный IPv4'),
    INTERNAL_ERROR: t('Внутренняя ошибка'),
  }),
  download: (): RefusalTable<'INVALID_PATH_LIST' | 'INTERNAL_ERROR'> => ({
    INVALID_PATH_LIST: t('Некорректный список файлов для скачивания'),
    INTERNAL_ERROR: t('Внутренняя ошибка'),
  }),
  check: (): RefusalTable<CheckBackupCode> => ({
    INTERNAL_ERROR: t('Внутренняя ошибка'),
    INVALID_IP: t('Укажите IPv4-адрес сервера'),
    INVALID_NONCE: t('Строка для подписи недействительна. Подпишите новую'),
    NONCE_ALREADY_USED: t('Эта строка для подписи уже использована. Подпишите новую'),
    RATE_LIMIT_EXCEEDED: t('Слишком много попыток. Повторите проверку позже'),
    INVALID_PROOF: t('Пароль или подпись не подходят к этому серверу'),
    FEATURE_DISABLED: t('Проверка доступа к бэкапам сейчас отключена'),
    BACKUPS_NOT_FOUND: t('Бэкапы сервера с таким адресом не найдены'),
  }),
}
