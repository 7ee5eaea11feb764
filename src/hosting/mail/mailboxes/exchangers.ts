import { settings } from '@/config'
import type { DnsRecord } from '@/service-definitions/dns.legacy'

const isOurs = (host: string) =>
  /^mx\d+\.zorun\.\w{2,5}$/.test(host) || settings.mailServices.zorun.exchangers.includes(host)

/** True if a single exchanger belongs to another provider. */
export const sendsMailElsewhere = (records: DnsRecord[]) =>
  records.some(({ TYPE, RDATA }) => TYPE === 'MX' && !isOurs(String(RDATA.EXCHANGE).toLowerCase().replace(/\.$/, '')))
