import { t } from '@/core/text/i18n'
import { isIpInSubnet, isIpv4OrNetwork } from '@/uikit/fields/validators'

const privateSubnets = ['10.0.0.0/8', '172.16.0.0/12', '192.168.0.0/16']
const sizes = { widest: 16, narrowest: 22 }

/** The sizes of the range that each node gets for its pods. */
export const nodeMasks = [24, 25, 26, 27]

export const defaultNetwork = () => ({
  cidr: '10.244.0.0/16',
  service_cluster_ip: '10.96.0.0/16',
  subnet_mask_node: 24,
})

export function parseCidr(text = '') {
  const [address, prefix] = text.split('/')
  return prefix && isIpv4OrNetwork(text) ? { address, prefix: Number(prefix) } : undefined
}

export function overlap(one?: string, other?: string) {
  const [a, b] = [parseCidr(one), parseCidr(other)]
  return !!a && !!b && isIpInSubnet(a.address, b.address, Math.min(a.prefix, b.prefix))
}

export function ipAddress(text?: string) {
  if (!text) return true
  const range = parseCidr(text)
  if (!range) return t('Некорректный формат. Используйте CIDR, например 10.0.0.0/22')
  const fits = range.prefix >= sizes.widest && range.prefix <= sizes.narrowest
  return (
    (fits && privateSubnets.some((subnet) => overlap(text, subnet))) ||
    t('Укажите диапазон внутри одной из приватных подсетей: {0}. Допустимый размер CIDR: от /{1} до /{2}', [
      privateSubnets.join(', '),
      sizes.widest,
      sizes.narrowest,
    ])
  )
}
