/** The errors that the address store throws, by the back end's code. */
import { createNamedError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { escapeHtml } from '@/core/text/html'
import { t } from '@/core/text/i18n'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { isIpv6 } from './addresses'

type Code = string | undefined

/** The two ends of a link in a toast. It opens beside the panel, so that the dialog stays. */
export const linkEnds = (path: string) => [
  `<a class="link" href="${escapeHtml(path)}" target="_blank" rel="noopener noreferrer">`,
  '</a>',
]

const kindOf = (address: string) => (isIpv6(address) ? t('подсеть') : t('IP-адрес'))

const removal = (address: string) => ({
  IP_ADDRESS_HAS_ACTIVE_LICENSE: t('IP-адрес/подсеть {0} используется активной лицензией', [address]),
  CANNOT_DETACH_LAST_IP_ADDRESS: t('Нельзя отвязать последний IP-адрес/подсеть VPS'),
  IP_ADDRESS_HAS_PENDING_SOFTWARE: t('IP-адрес/подсеть нельзя отвязать, пока связанное ПО не установлено'),
})

export const addressRefusals = {
  remove: (code: Code, address: string) => new RefusalError(code, removal(address)),
  unlink(code: Code, address: string, { display_name }: VpsInfo) {
    const fallback = t(
      'Не удалось отвязать {0} {1} от сервера {2}, попробуйте еще раз или обратитесь в техническую поддержку.',
      [kindOf(address), address, display_name],
    )
    return new RefusalError(code, removal(address), fallback)
  },
  link(address: string, { display_name }: VpsInfo) {
    const message = t(
      'Не удалось подключить {0} {1} к серверу {2}, попробуйте еще раз или обратитесь в {3}техническую поддержку{4}.',
      [kindOf(address), escapeHtml(address), escapeHtml(display_name), ...linkEnds('/support')],
    )
    return createNamedError({ message, trustedHtml: true })
  },
  /** A subnet has no price that a payment could be asked for. */
  order: (code: Code, isSubnet: boolean) =>
    new RefusalError(isSubnet && code === 'INSUFFICIENT_FUNDS' ? undefined : code, {
      IP_V6_UNAVAILABLE: t('Не удалось добавить подсеть: заказ IPv6 недоступен.'),
      CUSTOMER_BLOCKED: t('Недоступно для заблокированного аккаунта'),
    }),
  createNetwork: (code: Code) =>
    new RefusalError(
      code,
      { LIMIT_REACHED: t('Достигнут лимит резервации IP-адресов') },
      t('При подключении сервера к приватной сети что-то пошло не так. Попробуйте еще раз или обратитесь в поддержку'),
    ),
  join: (code: Code) =>
    new RefusalError(code, {
      NO_AVAILABLE_ADDRESSES: t('Нет свободных адресов'),
      ADDRESS_ALREADY_RESERVED: { text: t('IP-адрес уже используется'), field: 'address' },
      ADDRESS_UNAVAILABLE: { text: t('IP-адрес недоступен для подключения'), field: 'address' },
    }),
}
