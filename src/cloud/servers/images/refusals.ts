import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CreateImageCode, RestoreImageCode } from '@/service-definitions/vpsImageManager.v1'

const migrating = (): RefusalTable<string> => ({ IMAGE_MIGRATING: t('Образ в процессе переноса, попробуйте позже') })

export const imageRefusals = {
  migrating,
  create: (): RefusalTable<CreateImageCode | 'INTERNAL_ERROR'> => ({
    INVALID_URL: { text: t('Указанная строка не является валидным URL'), field: 'link' },
    REGION_MISMATCH: t('Выбран неподходящий регион'),
    VPS_NOT_FOUND: t('VPS не найден'),
    VPS_ARCHIVED: t('Не удалось создать образ — сервер в архиве. Включите сервер для продолжения.'),
  }),
  /** The table, and the text for every other code. */
  restore: (): [RefusalTable<RestoreImageCode | 'INTERNAL_ERROR'>, string] => [
    {
      ...migrating(),
      CONFIGURATION_NOT_ENOUGH: t('Конфигурации VPS недостаточно для установки образа'),
      IMAGE_NOT_READY: t('Образ недоступен для установки, попробуйте позже'),
      REGION_MISMATCH: t('Выбран неподходящий регион'),
      UNSUITABLE_VPS_STATUS: t('VPS недоступна для установки, попробуйте позже'),
      VALIDATION_ERROR: t('Ошибка валидации образа'),
    },
    t('Не удалось установить образ на виртуальный сервер. Обратитесь в техническую поддержку.'),
  ],
}
