/** What an account pays for beside its plan. */
import type { NonPlanOption } from '@/service-definitions/services.legacy'
import { spareAddresses } from '../cloud/addresses'
import { images } from '../cloud/images'
import { servers } from '../cloud/servers'
import { services } from '../cloud/services'
import { snapshots } from '../cloud/snapshots'
import { day } from '../server/dates'
import type { World } from '../server/world'
import { addons } from './addons'
import { manualCopies } from './backups'
import { ownerDetails } from './customer'
import { dedicatedIps } from './dedicatedIps'
import { hosting } from './hosting'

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
const hourly = (type: string, name: string, id: string, rate = 0, date?: string): NonPlanOption => ({
  ...billed(type, name, { id, type }, rate, date),
  is_hourly: true,
  total_hourly_rate: (rate / 24).toFixed(4),
})

const ofCloud = (world: World) => [
  ...servers(world).flatMap(({ id, configuration, date_create, software }) => [
    hourly('vps', 'Виртуальный сервер', id, configuration?.price_day, date_create),
    ...(software?.license ?? []).map(({ display_name = '', billing }) => ({
      ...hourly('software_license', display_name, id, billing?.daily?.price_day, date_create),
      period: billing?.daily || billing?.hourly ? 0 : 1,
    })),
  ]),
  ...snapshots(world).map(({ id, price_day, date_create }) =>
    hourly('vps_snapshot', 'Снапшот', id, price_day, date_create),
  ),
  ...images(world).map(({ id, price_day, created_at }) => hourly('vps_image', 'Образ', id, price_day, created_at)),
  ...spareAddresses(world).map(({ ip }) => hourly('vps-ip', ip, ip, 5)),
  ...services(world).flatMap(({ id, type, price_day, created_at }) => {
    const kind = /mysql|postgresql/i.exec(type)?.[0].toLowerCase()
    return kind
      ? [billed('cloud_service', 'Облачная база данных', { id, type: `cloud-${kind}` }, price_day, created_at)]
      : []
  }),
]

const ofHosting = (world: World) => [
  ...dedicatedIps(world).list.map(({ address }) => billed('ip', address, { id: address, type: 'ip' })),
  ...hosting(world)
    .domains.filter(({ ssl }) => ssl === 'set')
    .map(({ id, fqdn }) => billed('ssl_count', fqdn, { id: String(id), type: 'ssl' })),
  ...manualCopies(world).map(({ id }, index) =>
    billed('backup_on_demand', 'Резервная копия', { id: String(id) }, index ? 2 : 0),
  ),
  ...Object.entries(addons(world)).flatMap(([kind, own]) => {
    const name = kind.charAt(0).toUpperCase() + kind.slice(1)
    const type = `microservice_${kind === 'memcached' ? 'memcache' : kind}`
    return own && !own.need_delete ? [billed(type, name, { type: kind }, Number(own.option_rate))] : []
  }),
  ...(ownerDetails(world).notification?.emergency_sms ? [billed('emergency_sms', 'Экстренные SMS', {}, 1)] : []),
]

export const nonPlanOptions = (world: World) => [...ofCloud(world), ...ofHosting(world)]
