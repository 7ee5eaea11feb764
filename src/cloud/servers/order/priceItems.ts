/** What the new server costs, item by item. */
import type { BillingPeriod } from '@/cloud/console'
import { ipv4Prices } from '@/cloud/network'
import { t } from '@/core/text/i18n'
import type { VpsConfiguration } from '@/service-definitions/vps.v1'
import type { NetworkPricing } from '@/service-definitions/vpsProtected.v1'
import { roundUp } from '@/uikit/text/formatters'
import { addPrices, priceIn, type Cost, type Price } from '@/uikit/text/prices'
import { sizesOf } from '../configurations/matching'
import { getConfigurationPrice, getSoftwareFullDisplayName, type SoftwareEntry } from '../marketplace/software'
import type { Draft } from './draft'
import { describeDrive } from './driveItems'
import { ordersIpv4 } from './networkChoice'
import { sourceOf } from './useSelection'

export interface PriceItem {
  name: string
  /** The shortest period by which it is charged. */
  chargedBy: BillingPeriod
  prices: Record<BillingPeriod, Price>
}

function configurationItem(configuration: VpsConfiguration): PriceItem {
  const { cpu_count, memory, disk_size } = sizesOf(configuration)
  const gigabytes = (megabytes: number) => `${Math.ceil(megabytes / 1024)} ${t('ГБ')}`
  const cores = `${cpu_count} ${t('ядро|ядра|ядер', cpu_count)}`
  return {
    name: `${cores} / ${t('{0} памяти', [gigabytes(memory)])} / ${gigabytes(disk_size)} NVME`,
    chargedBy: 'hour',
    prices: {
      hour: priceIn(configuration, 'price_hour'),
      day: priceIn(configuration, 'price_day'),
      month: priceIn(configuration, 'price_month'),
    },
  }
}

function licenceItem(software: SoftwareEntry): PriceItem {
  const { hourly, daily } = software.license_info?.billing ?? {}
  const priceFor = (period: BillingPeriod) => getConfigurationPrice(software.license_info, period)
  return {
    name: getSoftwareFullDisplayName(software),
    chargedBy: hourly ? 'hour' : daily ? 'day' : 'month',
    prices: { hour: priceFor('hour'), day: priceFor('day'), month: priceFor('month') },
  }
}

export function paidItems(draft: Draft, configuration?: VpsConfiguration, pricing?: NetworkPricing) {
  const { software } = sourceOf(draft)
  const items: PriceItem[] = configuration ? [configurationItem(configuration)] : []
  if (software?.license_info) items.push(licenceItem(software))
  if (ordersIpv4(draft.externalIp))
    items.push({ name: t('Публичный IPv4'), chargedBy: 'hour', prices: ipv4Prices(pricing, draft.regionId) })
  for (const drive of draft.drives) items.push({ name: describeDrive(drive), chargedBy: 'hour', prices: drive.prices })
  return items
}

const periods: BillingPeriod[] = ['hour', 'day', 'month']

/** What the order takes at once, and each day. A licence by the month is paid when it is ordered. */
export function costOf(items: PriceItem[]): Cost {
  const { unbilled, total } = summarise(items, 'day')
  return { ...(unbilled.length && { now: addPrices(unbilled.map(({ prices }) => prices.month)) }), day: total }
}

/** What is charged by longer periods has no price for this one. An hour's total adds up the rounded rows. */
export function summarise(items: PriceItem[], period: BillingPeriod) {
  const shown = items.filter(({ chargedBy }) => periods.indexOf(chargedBy) <= periods.indexOf(period))
  const total = addPrices(
    shown.map(({ prices: { hour, ...others } }) => {
      if (period !== 'hour') return others[period]
      return hour === undefined ? undefined : roundUp(hour, 2)
    }),
  )
  return { shown, unbilled: items.filter((item) => !shown.includes(item)), total }
}
