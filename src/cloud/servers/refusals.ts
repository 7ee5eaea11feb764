/** What the management service's refusals say, wherever a server is acted on. */
import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type {
  ChangeVpsConfigurationCode,
  InstallCode,
  ReinstallCode,
  RemoveVpsCode,
  VpsActionCode,
} from '@/service-definitions/vps.v1'
import { unavailableText } from './marketplace/softwareLooks'

const disabled = () => t('Доступ к управлению VPS заблокирован')
const notNow = () => t('Операция недоступна в данный момент')

/** Refusals of stopping, of both kinds of restart, of rescue mode and of the file manager's access. */
const power = (): RefusalTable<VpsActionCode> => ({ SERVICE_DISABLED: disabled(), INVALID_STATE: notNow() })

/** Refusals of software, on a new server and on one that is reinstalled. */
const install = (): RefusalTable<InstallCode> => ({
  INVALID_SECURITY_CONFIGURATION: t('Неправильная конфигурация параметров доступа к Vps'),
  INVALID_PASSWORD: { text: t('Пароль содержится в черном списке'), field: 'password' },
  SOFTWARE_INVALID_TYPE: t('Некорректная комбинация типов ПО'),
  SOFTWARE_NOT_ENOUGH_RESOURCES: t('Недостаточно ресурсов для устанавливаемого ПО на выбранном тарифном плане'),
  SOFTWARE_TEMPORARY_UNAVAILABLE: unavailableText(),
  SOFTWARE_VARIABLE_REQUIRED: t('Пропущены обязательные переменные для устанавливаемого ПО'),
  SOFTWARE_VARIABLE_INVALID: t('Некорректно заданы параметры для устанавливаемого ПО'),
  BLACKLISTED_PASSWORD: {
    text: t('Пароль недостаточно надежен. Попробуйте использовать другую комбинацию букв, цифр и\u00A0символов'),
    field: 'password',
  },
})

export const vpsRefusals = {
  power,
  install,
  start(): RefusalTable<VpsActionCode> {
    const because = (reason: string) => `${t('Не удалось запустить сервер')}. ${reason}`
    return { INVALID_STATE: because(t('Запуск сервера уже выполняется')), SERVICE_DISABLED: because(disabled()) }
  },
  resetPassword: (): RefusalTable<VpsActionCode> => ({ SERVICE_DISABLED: notNow(), INVALID_STATE: notNow() }),
  updateInfo: (): RefusalTable<VpsActionCode | 'INVALID_DISPLAY_NAME'> => ({
    INVALID_DISPLAY_NAME: { text: t('Некорректное название VPS'), field: 'displayName' },
    SERVICE_DISABLED: disabled(),
  }),
  remove: (): RefusalTable<RemoveVpsCode> => ({
    ...power(),
    IP_LIMIT_EXCEEDED: t('Достигнут лимит IP-адресов на аккаунт'),
    IMAGE_EXPORT_IN_PROGRESS: t('Удаление недоступно во время создания образа'),
    ALREADY_REMOVING: t('VPS уже находится в процессе удаления'),
  }),
  changeConfiguration: (): RefusalTable<ChangeVpsConfigurationCode> => ({
    ...power(),
    INVALID_CONFIGURATION: t('Выбранный тариф не может быть применен'),
    TEMPORARILY_UNAVAILABLE: notNow(),
    // Said only where there is no price that the payment dialog could ask for.
    INSUFFICIENT_FUNDS: t('Недостаточно средств для создания VPS'),
  }),
  /** `lacksAddress`: the software needs a public address, and the server has none. */
  reinstall: (lacksAddress: boolean): RefusalTable<ReinstallCode> => ({
    ...power(),
    ...install(),
    INVALID_CONFIGURATION: t('Выбранный тариф не может быть применен'),
    INVALID_PARAMS: lacksAddress
      ? t('Для этого ПО требуется подключить к серверу внешний IPv4')
      : t('Указаны неверные параметры'),
  }),
  fileManager: () => ({
    SSH_ACCESS_REQUIRES_PUBLIC_IP_ADDRESS: t('Доступ к файловому менеджеру требует наличия публичного IPv4-адреса'),
  }),
  changeLicense: () => ({
    SERVICE_DISABLED: disabled(),
    INSUFFICIENT_FUNDS: t('Недостаточно средств для смены лицензии'),
    INTERNAL_ERROR: t('Внутренняя ошибка сервера'),
  }),
}
