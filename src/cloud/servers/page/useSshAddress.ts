import { computed, ref } from 'vue'
import { reachCloudGoal } from '@/cloud/console'
import { remembered } from '@/core/constants'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { t } from '@/core/text/i18n'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { useCopyToClipboard } from '@/uikit/utilities'
import { sshAddressesOf, SshAddressType, type SshAddress } from '../addresses'

const goals = {
  [SshAddressType.PublicIpv4]: 'vps-dashboard-ssh-ip-select-public-ipv4',
  [SshAddressType.PrivateIpv4]: 'vps-dashboard-ssh-ip-select-private-ipv4',
  [SshAddressType.PublicIpv6]: 'vps-dashboard-ssh-ip-select-public-ipv6',
}

export const sshCommand = (address: string) => `ssh root@${address}`

/** The address by which the customer connects to a server. */
export function useSshAddress(vps: () => VpsInfo) {
  const customerId = useCustomerStore().customer.getId()
  const copy = useCopyToClipboard()
  const cookie = () => `${remembered.sshAddressCookie}${customerId}_${vps().slug}`

  const chosen = ref('')
  void readCookie(cookie(), 365).then((remembered) => (chosen.value ||= remembered))

  const addresses = computed(() => sshAddressesOf(vps()))
  // The cookie only picks among the server's own addresses: its text would end in the customer's shell.
  const active = computed(
    () => addresses.value.find(({ address }) => address === chosen.value) ?? addresses.value.at(0),
  )

  async function selectSshAddress({ address, type }: SshAddress) {
    chosen.value = address
    reachCloudGoal(goals[type])
    await Promise.all([
      copy(sshCommand(address), t('Скопировано в буфер обмена и выбрано по умолчанию для подключения.')),
      writeCookie(cookie(), address, 365),
    ])
  }

  return { addresses, active, selectSshAddress }
}
