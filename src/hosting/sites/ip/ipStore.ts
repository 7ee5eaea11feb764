import { computed } from 'vue'
import { accept, ifNotFound, RefusalError, unlessRefused, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { IpServiceHttpClient, type Ip, type IpErrorCode } from '@/service-definitions/network.v1'
import { NetworkServiceHttpClient } from '@/service-definitions/siteProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { toPrice, type Price } from '@/uikit/text/prices'
import { applyChange, type SelectionChange } from './selection'

export interface DedicatedIp extends Ip {
  address: string
  domain_ids: string[]
  site_ids: string[]
}

interface IpOrder {
  domainIds?: string[]
  siteIds?: string[]
}

const refusals = (): RefusalTable<IpErrorCode | 'DOMAIN_NOT_ALLOWED' | 'GONE'> => ({
  INTERNAL_ERROR: t('Внутренняя ошибка сервера'),
  MONEY_NOT_ENOUGH: t('На счету недостаточно средств'),
  NOT_PERMITTED: t('Запрещено приобретение IP-адреса'),
  RESOURCES_DEPLETED: t('Закончились IP-адреса'),
  DOMAIN_NOT_ALLOWED: t('Один из выбранных доменов нельзя перенести на этот IP-адрес'),
  GONE: t('Этого IP-адреса больше нет. Обновите страницу.'),
})

/** The dedicated addresses of the hosting account. */
export const useIpStore = defineTopicStore('ip', (topic) => {
  const customerStore = useCustomerStore()
  const ipService = createServiceClient(IpServiceHttpClient)
  const network = createServiceClient(NetworkServiceHttpClient)

  const ipList = topic.resource({
    empty: (): DedicatedIp[] => [],
    async read(options) {
      const { ip = [] } = await ipService.getList({}, options)
      return ip.flatMap(({ address, domain_ids = [], site_ids = [], ...rest }) =>
        address ? [{ ...rest, address, domain_ids: domain_ids.map(String), site_ids: site_ids.map(String) }] : [],
      )
    },
  })
  /** How many addresses are still free of charge, and what another one costs a year. */
  const reservation = topic.resource({
    empty: (): { free: number; price: Price } => ({ free: 0, price: undefined }),
    async read(options) {
      const { free, price } = await network.getReservationInfo({}, options)
      return { free: Number(free ?? 0), price: toPrice(price) }
    },
  })
  async function addIp({ domainIds, siteIds }: IpOrder = {}) {
    const order = { domain_ids: domainIds, site_ids: siteIds, is_email_transport: false, is_global_outgoing_ip: false }
    await ipList.change(() => unlessRefused(ipService.add(order), refusals()))
  }

  const find = (ips: DedicatedIp[], address: string) => ips.find((ip) => ip.address === address)

  async function removeIp({ address }: DedicatedIp) {
    const isGone = { error: undefined }
    await ipList.change(() => unlessRefused(ipService.delete({ ip: address }).catch(ifNotFound(isGone)), refusals()), {
      show: (ips) => ips.filter((ip) => ip.address !== address),
      reload: true,
    })
    void customerStore.reloadCustomer(true) // it counts the addresses
    void reservation.refresh()
  }

  const withFacts = (ips: DedicatedIp[], address: string, facts: Partial<DedicatedIp>) =>
    ips.map((ip) => (ip.address === address ? { ...ip, ...facts } : ip))

  const setIpAutoRenew = ({ address }: DedicatedIp, state: boolean) =>
    ipList.change(() => unlessRefused(ipService.setAutoRenew({ ip: address, state }), refusals()), {
      show: (ips, reply) => withFacts(ips, address, { auto_renew: Boolean(reply?.new_state) }),
      reload: true,
    })

  /** The service takes an address's whole set: the change goes into the newest, so ids that no list shows stay in it. */
  const editBinding = (
    address: string,
    field: 'domain_ids' | 'site_ids',
    change: SelectionChange,
    send: (ids: string[]) => Promise<unknown>,
  ) =>
    ipList.edit(
      async (newest) => {
        const ip = find(newest, address)
        if (!ip) throw new RefusalError('GONE', refusals())
        const ids = applyChange(ip[field], change)
        await send(ids)
        return ids
      },
      { show: (ips, ids) => withFacts(ips, address, { [field]: ids }), reload: true },
    )

  const setDomainsIp = ({ address }: DedicatedIp, change: SelectionChange) =>
    editBinding(address, 'domain_ids', change, (domain_id) =>
      accept(network.updateDomainIp({ ip: address, domain_id }), 'success', refusals()),
    )
  const setSitesIp = ({ address }: DedicatedIp, change: SelectionChange) =>
    editBinding(address, 'site_ids', change, (site_id) => network.updateOutgoingIpSites({ ip: address, site_id }))

  const changeGlobal = (address: string, send: () => Promise<unknown>) =>
    ipList.change(send, {
      show: (ips) => ips.map((ip) => ({ ...ip, is_global_outgoing_ip: ip.address === address })),
      reload: true,
    })

  return {
    ipList,
    ips: computed(() => ipList.data),
    loadIps: () => ipList.load(),
    reservation,
    ipReservationInfo: computed(() => reservation.data),
    loadIpReservationInfo: () => reservation.load(),
    addIp,
    removeIp,
    setIpAutoRenew,
    setDomainsIp,
    setSitesIp,
    setGlobalOutgoingIp: ({ address }: DedicatedIp) =>
      changeGlobal(address, () => network.updateGlobalOutgoingIp({ ip: address })),
    unsetGlobalOutgoingIp: () => changeGlobal('', () => network.deleteGlobalOutgoingIp({})),
  }
})
