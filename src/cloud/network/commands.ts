/** What the customer runs as root where a server's system hasn't taken a change. No address, no command. */
import { isIpv4, isIpv6Address } from '@/uikit/fields/validators'
import { isIpv6 } from './addresses'

/** The address with its prefix length, as `ip addr` takes it; nothing for any other text. */
function interfaceAddress(address: string, isSubnet: boolean) {
  if (!isSubnet) return isIpv4(address) ? `${address}/32` : undefined
  const subnet = address.replace(/\/64$/, '')
  return subnet.endsWith('::') && isIpv6Address(subnet) ? `${subnet}1/64` : undefined
}

/** `isSubnet` is what was asked for: the address may be the back end's message, and anything. */
export function addCommands(address: string, isSubnet: boolean) {
  const own = interfaceAddress(address, isSubnet)
  if (!own) return ''
  const lines = isSubnet
    ? [
        'sysctl -w net.ipv6.conf.all.disable_ipv6=0',
        'sysctl -w net.ipv6.conf.eth0.disable_ipv6=0',
        `ip -6 addr add ${own} dev eth0`,
        'ip -6 route replace default via fe80::1 dev eth0 onlink',
      ]
    : [`ip addr add ${own} dev eth0`, 'ip route replace default via 100.100.1.1 dev eth0 onlink']
  return lines.join('\n')
}

export function removeCommand(address: string) {
  const own = interfaceAddress(address, isIpv6(address))
  if (!own) return ''
  return isIpv6(address) ? `ip -6 addr del ${own} dev eth0` : `ip addr del ${own} dev eth0`
}
