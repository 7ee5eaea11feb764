/*
 * Gives each refusal code of snapshot creation, backup downloads and backup checks its text for
 * the customer. The tables are built by calls, so `t` runs when a table is asked for and not while
 * the module loads. An entry is either a plain text or, through `because`, a common text with
 * advice that tells the cases apart.
 */
import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CreateSnapshotCode } from '@/service-definitions/vps.v1'
import type { CheckBackupCode } from '@/service-definitions/vpsProtected.v1'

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
  // `code` adds one more key with the general text. It stands first because later keys win: if it
  // equals `INVALID_PATH_LIST` or `INTERNAL_ERROR`, the text below replaces it.
  download: (code = '_'): RefusalTable<string> => ({
    [code]: t('Не удалось создать заявку на скачивание'),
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
