import type { FastPayService } from '@/billing'
import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CreateVpsCode, InsufficientFunds } from '@/service-definitions/vps.v1'
import { formatNumber } from '@/uikit/text/formatters'
import { vpsRefusals } from '../refusals'

const generalText = () => t('При создании сервера что-то пошло не так. Попробуйте еще раз или обратитесь в поддержку')

/** Whatever has no words of its own gets the general ones. */
export function explainFailure({ code, message = '' }: { code?: CreateVpsCode; message?: string } = {}) {
  const table: RefusalTable<CreateVpsCode> = {
    ...vpsRefusals.install(),
    INVALID_PARAMS: generalText(),
    INVALID_DISPLAY_NAME: { text: t('Некорректное название VPS'), field: 'name' },
    SNAPSHOT_NOT_DONE: t('Снапшот удален или еще не готов. Выберите другой'),
    SERVICE_DISABLED: t('Создание VPS временно недоступно для вашего аккаунта'),
    ADDRESS_UNAVAILABLE: { text: t('IP-адрес недоступен для подключения'), field: 'privateIp' },
    ADDRESS_ALREADY_RESERVED: { text: t('IP-адрес уже используется'), field: 'privateIp' },
    TEMPORARILY_UNAVAILABLE: t(
      'Установка VPS временно недоступна. Попробуйте повторить позже или обратитесь в техническую поддержку.',
    ),
    ADDRESS_SUBNET_MISMATCH: t(
      'Приватная сеть не соответствует региону. Попробуйте еще раз или обратитесь в поддержку',
    ),
    BLACKLISTED_PASSWORD: {
      text:
        message.replace('и символов', 'и\u00A0символов') || // ru only
        t('Пароль недостаточно надежен. Попробуйте использовать другую комбинацию букв, цифр и\u00A0символов'),
      field: 'password',
    },
  }
  return new RefusalError(code && Object.hasOwn(table, code) ? code : 'INVALID_PARAMS', table)
}

/** What the payment dialog asks for. Nothing where the back end names no sum: `useOrder` then takes the price. */
export function paymentFor(funds?: InsufficientFunds): FastPayService | undefined {
  if (!funds?.needed_balance) return undefined
  const { charge_on_add, needed_balance } = funds
  return {
    neededBalance: needed_balance,
    payDescription: charge_on_add
      ? t('Недостаточно средств для создания нового виртуального сервера.')
      : t(
          'Для создания нового виртуального сервера необходимо наличие на\u00A0балансе не\u00A0менее {0}\u00A0руб.<br /><br />После создания сервера средства останутся на\u00A0балансе и\u00A0будут использованы для дальнейшей оплаты услуг.',
          [formatNumber(needed_balance)],
        ),
  }
}
