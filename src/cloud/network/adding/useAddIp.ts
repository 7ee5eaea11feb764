import { computed, ref, shallowRef, watch } from 'vue'
import { useOrder } from '@/billing'
import { formatPricePerPeriod, reachCloudGoal, type BillingPeriod } from '@/cloud/console'
import { isAbortError } from '@/core/errors/errors'
import { isRefusal } from '@/core/errors/refusals'
import { generateTicketLink } from '@/core/links/ticketLink'
import { t } from '@/core/text/i18n'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { unknownPriceText } from '@/uikit/text/prices'
import { ipv4Prices, isIpv6 } from '../addresses'
import { linkEnds } from '../addressRefusals'
import { useAddressStore } from '../addressStore'
import { addCommands } from '../commands'
import { useVpsNetworkStore } from '../vpsNetworkStore'

export const NEW_IPV4 = 'newipv4'
export const NEW_IPV6 = 'newipv6'

export interface AddIpProps {
  vps: VpsInfo
  /** The customer's addresses and subnets that belong to no server. Absent when they could not be read. */
  freeIpList?: string[]
  /** The server's own page has opened the dialog. */
  fromDashboard?: boolean
  isForceIpv6?: boolean
}

function tellOfLimit() {
  const ticket = generateTicketLink({
    subject: t('Хочу расширить лимиты на ip-адреса'),
    text: t('Не могу добавить IP-адрес к виртуальному серверу. Хочу расширить лимиты на ip-адреса.'),
  })
  const message = t(
    'Не удалось подключить: достигнут лимит IP-адресов на аккаунте. Чтобы расширить лимит, напишите в {0}техническую поддержку{1}.',
    linkEnds(ticket),
  )
  showNotification({ type: 'warning', message, trustedHtml: true })
}

/** The choice of a server's next public address, and getting it. */
export function useAddIp(
  { vps, freeIpList = [], fromDashboard, isForceIpv6 }: AddIpProps,
  owner: { reload(): void; close(): void },
) {
  const store = useAddressStore()
  const networkStore = useVpsNetworkStore()
  const priceOf = (period: BillingPeriod) => ipv4Prices(networkStore.networkPricing, vps.region)[period]
  /** The price may arrive after the dialog has opened. */
  function priceText(period: BillingPeriod) {
    const price = priceOf(period)
    const { isLoading } = networkStore.resources.pricing
    return price === undefined ? unknownPriceText(isLoading) : formatPricePerPeriod(price, period)
  }

  const free = isForceIpv6 ? freeIpList.filter(isIpv6) : freeIpList
  const choices = computed(() => [
    ...(isForceIpv6 ? [] : [{ value: NEW_IPV4, title: t('Новый IPv4') }]),
    ...(vps.additional_ip_address?.some(isIpv6) ? [] : [{ value: NEW_IPV6, title: t('Новая IPv6-подсеть') }]),
    ...free.map((address) => ({ value: address, title: address })),
  ])
  const choice = ref(free.at(0) ?? (isForceIpv6 ? NEW_IPV6 : NEW_IPV4))
  const isListed = computed(() => choices.value.some(({ value }) => value === choice.value))

  reachCloudGoal('network-ip-connect-modal-open')
  if (fromDashboard)
    reachCloudGoal(isForceIpv6 ? 'vps-dashboard-ipv6-connect-modal-open' : 'vps-dashboard-ipv4-connect-modal-open')
  watch(choice, () => reachCloudGoal('network-ip-connect-select-change'))

  /** Set when the server has got the address, but the customer has to add it in its system by hand. */
  const manualStep = shallowRef<{ commands: string }>()

  function finish({
    address,
    isSubnet,
    needsManualStep,
  }: {
    address: string
    isSubnet: boolean
    needsManualStep: boolean
  }) {
    owner.reload()
    if (needsManualStep) {
      manualStep.value = { commands: addCommands(address, isSubnet) }
      return reachCloudGoal(isSubnet ? 'network-ipv6-connect-manual-shown' : 'network-ipv4-connect-manual-shown')
    }
    const message = isSubnet
      ? t('Подсеть {0} успешно подключена к серверу {1}', [address, vps.display_name])
      : t('IP-адрес {0} успешно подключен к серверу {1}', [address, vps.display_name])
    showNotification({ type: 'success', message })
    reachCloudGoal(isSubnet ? 'network-ipv6-connect-success' : 'network-ipv4-connect-success')
    owner.close()
  }

  const order = useOrder({
    request: () => choice.value === NEW_IPV6,
    price: () => (choice.value === NEW_IPV6 ? 0 : priceOf('month')),
    reloadPrice: async () => choice.value === NEW_IPV6 || networkStore.resources.pricing.ensureFresh(),
    send: store.singleOrder(vps),
    accepted: finish,
  })

  async function submit() {
    if (!isListed.value) return
    reachCloudGoal('network-ip-connect-submit')
    const address = choice.value
    try {
      if (address === NEW_IPV4 || address === NEW_IPV6) await order.place()
      else finish({ address, isSubnet: isIpv6(address), ...(await store.link(address, vps)) })
    } catch (error) {
      if (isRefusal(error, 'CUSTOMER_IP_LIMIT_REACHED')) {
        reachCloudGoal('network-ip-connect-account-limit-reached')
        return tellOfLimit()
      }
      if (!isAbortError(error)) {
        reachCloudGoal('network-ip-connect-error')
        owner.reload() // it may have gone through unanswered
      }
      throw error
    }
  }

  return { choices, choice, isListed, priceText, manualStep, submit }
}
