/** What an account pays for beside its plan. */
import type { NonPlanOption } from '@/service-definitions/services.legacy'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { kopecks, pricesOf } from '../cloud/account'
import { spareAddresses } from '../cloud/addresses'
import { balancers } from '../cloud/balancers'
import { images } from '../cloud/images'
import { drives } from '../cloud/drives'
import { clusters } from '../cloud/k8s/clusters'
import { addressPrice } from '../cloud/serverNetwork'
import { servers } from '../cloud/servers'
import { services } from '../cloud/services'
import { snapshots } from '../cloud/snapshots'
import { archivePrices } from '../cloud/tariffs'
import { day } from '../server/dates'
import type { World } from '../server/world'
import { access } from './access'
import { addons } from './addons'
import { manualCopies } from './backups'
import { billedDaily, ownerDetails } from './customer'
import { dedicatedIps } from './dedicatedIps'
import { hosting } from './hosting'

export const emergencySmsPrice = 6.67

/** Without a rate it is paid in advance. */
const billed = (
  type: string,
  name: string,
  owner: NonPlanOption['owner'],
  rate = 0,
  date = day(-30),
): NonPlanOption => ({
  ...{ type, name, owner, period: 0, date_order: date },
  ...{ total_rate: rate, is_daily: rate > 0 },
})
/**
 * `total_rate` stays the price of a day, which the daily sum needs; the hourly figure is derived
 * from it, so 10 a day shows as "0.4167". An undefined `date` falls through to the default in
 * `billed`.
 */
const hourly = (type: string, name: string, id: string, rate = 0, date?: string): NonPlanOption => ({
  ...billed(type, name, { id, type }, rate, date),
  is_hourly: true,
  total_hourly_rate: (rate / 24).toFixed(4),
})

/** Every IPv4 address, in use or spare; subnets of IPv6 are free. */
function paidAddresses(world: World) {
  // Servers without an address contribute an empty string, which the filter for a dot removes
  // together with IPv6. The set keeps an address from being billed twice when it is listed more
  // than once.
  const used = servers(world).flatMap(({ ip_address = '', additional_ip_address = [] }) => [
    ip_address,
    ...additional_ip_address,
  ])
  return [...new Set([...used, ...spareAddresses(world).map(({ ip }) => ip)])].filter((ip) => ip.includes('.'))
}

/**
 * An archived server pays for its disk alone: `disk_size` is divided by 1024 to match the price
 * per gigabyte, so 30720 is charged as 30. A missing day price becomes 0 in `billed`.
 */
const serverPriceDay = ({ archived, configuration: { price_day, disk_size = 0 } = {} }: Partial<VpsInfo>) =>
  archived ? kopecks((disk_size / 1024) * archivePrices.price_gb_per_day) : price_day

/**
 * A licence with neither an hourly nor a daily price gets period 1 and rate 0, so it is listed but
 * adds nothing to the daily sum.
 */
const ofCloud = (world: World) => [
  ...servers(world).flatMap(({ id, date_create, software, ...server }) => [
    hourly('vps', 'Виртуальный сервер', id, serverPriceDay(server), date_create),
    ...(software?.license ?? []).map(({ display_name = '', billing }) => ({
      ...hourly('software_license', display_name, id, (billing?.hourly ?? billing?.daily)?.price_day, date_create),
      period: billing?.daily || billing?.hourly ? 0 : 1,
    })),
  ]),
  ...snapshots(world).map(({ id, price_day, date_create }) =>
    hourly('vps_snapshot', 'Снапшот', id, price_day, date_create),
  ),
  ...images(world).map(({ id, price_day, created_at }) => hourly('vps_image', 'Образ', id, price_day, created_at)),
  ...paidAddresses(world).map((ip) => hourly('vps-ip', ip, ip, pricesOf(addressPrice).price_day)),
  ...services(world).flatMap(({ id, type, price_day, created_at }) => {
    // The matched word becomes the owner's type, such as `cloud-mysql`. Other services are left
    // out here because a separate bill below counts them.
    const kind = /mysql|postgresql/i.exec(type)?.[0].toLowerCase()
    return kind
      ? [billed('cloud_service', 'Облачная база данных', { id, type: `cloud-${kind}` }, price_day, created_at)]
      : []
  }),
]

/**
 * Addresses and certificates carry no rate, so they count as paid in advance. The first manual
 * copy is free and each further one costs 2 a day, so the two seeded copies cost 2 together; which
 * one is free depends on their order in the list.
 */
const ofHosting = (world: World) => [
  ...dedicatedIps(world).list.map(({ address }) => billed('ip', address, { id: address, type: 'ip' })),
  ...hosting(world)
    .domains.filter(({ ssl }) => ssl === 'set')
    .map(({ id, fqdn }) => billed('ssl_count', fqdn, { id: String(id), type: 'ssl' })),
  ...manualCopies(world).map(({ id }, index) =>
    billed('backup_on_demand', 'Резервная копия', { id: String(id) }, index ? 2 : 0),
  ),
  ...Object.entries(addons(world)).flatMap(([kind, own]) => {
    // An add-on stops being billed as soon as its deletion begins. The check of `own` is needed
    // too, because the key remains with an undefined value after the removal.
    const name = kind.charAt(0).toUpperCase() + kind.slice(1)
    const type = `microservice_${kind === 'memcached' ? 'memcache' : kind}`
    return own && !own.need_delete ? [billed(type, name, { type: kind }, Number(own.option_rate))] : []
  }),
  ...(access(world).secondFactor === 'sms' ? [billed('sms_auth', 'Вход по SMS', { type: 'sms_auth' })] : []),
  ...(ownerDetails(world).notification?.emergency_sms
    ? [billed('emergency_sms', 'Экстренные SMS', {}, emergencySmsPrice)]
    : []),
]

export const nonPlanOptions = (world: World) => [...ofCloud(world), ...ofHosting(world)]

const sum = (prices: (number | undefined)[]) => prices.reduce<number>((total, price = 0) => total + price, 0)

// The bills are registered when this module loads, so the daily cost includes them only if
// something imports it. Options paid in advance have rate 0 and add nothing.
billedDaily((world) => sum(nonPlanOptions(world).map(({ total_rate }) => Number(total_rate))))
// The panel asks these products themselves what they cost.
billedDaily((world) => {
  // Databases are excluded because `nonPlanOptions` has counted them already, and network drives
  // because drives have their own sum below. A product moved between these lists must leave the
  // other one, or the customer pays twice.
  const others = services(world).filter(({ type }) => !/mysql|postgresql|network_drive/i.test(type))
  const nodes = clusters(world).flatMap(({ worker_group = [] }) => worker_group)
  return sum([...others, ...clusters(world), ...nodes].map(({ price_day }) => price_day))
})
// Neither drives nor balancers appear in `nonPlanOptions`, so without this bill they would be
// missing from the daily cost.
billedDaily((world) => sum([...drives(world), ...balancers(world)].map(({ price_day }) => price_day)))
