/** Sorts all that is billed beside the plan into the groups of the services list. */
import type { BilledGroup, BilledItem } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import { ServiceOptionType as Type, type NonPlanOption } from '@/service-definitions/services.legacy'
import type { Snapshot, VpsInfo } from '@/service-definitions/vps.v1'
import { roundUp, roundTo } from '@/uikit/text/formatters'

export interface ServiceOptionItem extends BilledItem {
  /** Only of what is billed by the hour. */
  totalHourlyRate?: number
  /** Paid in advance: it adds nothing to its group's cost. */
  isPrepaid?: boolean
}
export interface ServiceOptionGroup extends BilledGroup {
  optionList: ServiceOptionItem[]
  /** Only where everything that counts is billed by the hour. */
  hourlyCost?: number
}

/** The records that give the entries their names and links. */
export interface Owners {
  /** Nothing while they are unknown: then every licence counts, else only those of servers that are still there. */
  servers: readonly VpsInfo[] | undefined
  snapshots: readonly Snapshot[]
  images: readonly { id: string; name?: string }[]
  cloudServices: readonly Service[]
  backups: readonly { id: number | string; comment?: string }[]
}

const prepaidOrder = [
  'Выделенные IP-адреса',
  'Создание карты сайта',
  'Анализ сайта',
  'Выделенные IP-адреса для VPS',
  'Сервисы',
  'SSL-сертификаты',
  'Облачные базы данных',
] as const
const additionalOrder = [
  'Лицензии',
  'Выделенные IP-адреса для VPS',
  'Облачные базы данных',
  'VPS',
  'Снапшоты VPS',
  'Образы VPS',
  'Резервные копии',
  'Сервисы аутентификации',
  'Микросервисы',
  'Сервис отслеживания позиций',
] as const
/** Its Russian text. An entry can only stand in a group that is listed above. */
type GroupTitle = (typeof prepaidOrder | typeof additionalOrder)[number]

type Looks = Partial<ServiceOptionItem>
/** Where an option stands, and what differs from a plain entry. */
interface Place extends Looks {
  title: GroupTitle
  isPrepaidGroup?: boolean
}

const picture = (path: string) => `/assets/img/${path}.png`

const authPictures: Record<string, string> = {
  [Type.SiteUnlimited]: 'infinite-icon',
  [Type.EmailAuth]: 'mail-icon',
  [Type.VoipWidget]: 'phone-icon',
  [Type.EmergencySms]: 'ticket-open-icon',
  [Type.TotpAuth]: 'totp-code',
}
const authLinks: Partial<Record<string, string>> = {
  [Type.EmailAuth]: '/settings/security',
  [Type.TotpAuth]: '/settings/security',
  [Type.EmergencySms]: '/settings',
}
const microservicePictures: Partial<Record<string, string>> = {
  [Type.Memcache]: picture('cloudservices/memcached/memcached'),
  [Type.Redis]: picture('cloudservices/redis/redis'),
  [Type.Tarantool]: picture('cloudservices/tarantool/tarantool-logo@2x'),
  [Type.Sphinx]: picture('cloudservices/sphinx/sphinx'),
}

const serverLooks = ({ display_name, slug, software }: VpsInfo): Looks => ({
  name: display_name,
  link: `/cloud/servers/${encodeURIComponent(slug)}`,
  icon2x: software?.metadata?.icon2x,
})

/** The group of an option whose owner's type tells what it is. */
function placeByOwner({ owner = {}, is_daily }: NonPlanOption): Place | undefined {
  const id = encodeURIComponent(owner.id ?? '')
  const prepaid = (title: GroupTitle, link: string, icon: string) => ({
    title,
    link,
    icon2x: picture(icon),
    isPrepaidGroup: true,
  })
  switch (owner.type) {
    case Type.Ssl:
      return prepaid('SSL-сертификаты', `/domains/${id}/ssl`, 'services/ssl-icon')
    case Type.VpsIp:
      return {
        ...prepaid('Выделенные IP-адреса для VPS', '/cloud/network', 'services/white-ip-icon'),
        isPrepaidGroup: !is_daily,
      }
    case Type.Ip:
      return prepaid('Выделенные IP-адреса', `/sites/ip/${id.replaceAll('.', '')}`, 'services/white-ip-icon')
    case Type.Sitemap:
      return prepaid('Создание карты сайта', '/cloudservices/sitemap', 'cloudservices/sitemap/sitemap-logo')
    case Type.SiteAnalyzer:
      return prepaid('Анализ сайта', '/cloudservices/site-analyzer', 'cloudservices/seo-analyzer/seo-analizer')
    case Type.RankTracker:
      if (!is_daily) return undefined
      return {
        title: 'Сервис отслеживания позиций',
        link: '/cloudservices/rank-tracker',
        icon2x: picture('cloudservices/serp/serp-logo'),
      }
  }
}

/** The group of an option whose own type tells what it is. */
function placeByType({ type, owner, total_rate }: NonPlanOption, owners: Owners): Place | undefined {
  const id = String(owner?.id ?? '')
  const find = <Item extends { id: number | string }>(items: readonly Item[]) =>
    items.find((item) => String(item.id) === id)
  switch (type) {
    case Type.SmsAuth:
      return (
        owner && {
          title: 'Сервисы',
          isPrepaidGroup: true,
          link: '/settings/security',
          icon2x: picture('services/ticket-open-icon'),
        }
      )
    case Type.CloudService: {
      if (owner?.type !== Type.CloudMysql && owner?.type !== Type.CloudPostgresql) return undefined
      const service = find(owners.cloudServices)
      const looks: Looks | undefined = service && {
        name: service.display_name,
        link: service.slug && `/cloud/databases/${encodeURIComponent(service.slug)}`,
        icon2x: owner.type === Type.CloudMysql ? '/assets/logos/logo_mysql2x.png' : '/assets/logos/icon_postgre2x.png',
        avatarType: 'CLOUD_DB',
        avatarId: id,
      }
      return { title: 'Облачные базы данных', isPrepaidGroup: !Number(total_rate), ...looks }
    }
    case Type.Vps: {
      const server = find(owners.servers ?? [])
      return { title: 'VPS', ...(server && { ...serverLooks(server), avatarType: 'VPS', avatarId: id }) }
    }
    case Type.VpsSnapshot: {
      const snapshot = find(owners.snapshots)
      const looks: Looks | undefined = snapshot && {
        name: snapshot.description,
        link: `/cloud/backup/snapshots/${encodeURIComponent(id)}`,
        icon2x: snapshot.installed_software?.metadata?.icon2x,
        avatarType: 'VPS',
        avatarId: snapshot.vps_id,
      }
      return { title: 'Снапшоты VPS', ...looks }
    }
    case Type.VpsImage: {
      const image = find(owners.images)
      return {
        title: 'Образы VPS',
        ...(image && { name: image.name, link: '/cloud/images', icon2x: picture('services/image-icon') }),
      }
    }
    case Type.BackupOnDemand:
      return {
        title: 'Резервные копии',
        name: find(owners.backups)?.comment,
        link: '/backup/manual',
        icon2x: picture('backup/hard-disk'),
      }
  }
}

function placesOf(option: NonPlanOption, owners: Owners): Place[] {
  const { type = '', owner } = option
  if (type === Type.SoftwareLicense) {
    const server = owners.servers?.find(({ id }) => id === owner?.id)
    if (owners.servers && !server) return []
    return [{ title: 'Лицензии', isPrepaid: Number(option.period ?? 0) !== 0, ...(server && serverLooks(server)) }]
  }
  const place = placeByOwner(option) ?? placeByType(option, owners)
  if (place) return [place]

  const places: Place[] = []
  const link = `/cloudservices/${encodeURIComponent(owner?.type ?? '')}`
  const auth = Object.keys(authPictures).find((kind) => type.includes(kind))
  if (auth)
    places.push({
      title: 'Сервисы аутентификации',
      link: authLinks[auth] ?? link,
      icon2x: picture(`services/${authPictures[auth]}`),
    })
  if (type.includes('microservice')) places.push({ title: 'Микросервисы', link, icon2x: microservicePictures[type] })
  return places
}

const toItem = (option: NonPlanOption, { title: _, isPrepaidGroup, ...looks }: Place): ServiceOptionItem => ({
  ...looks,
  name: looks.name || option.name || '',
  link: looks.link ?? '',
  icon2x: looks.icon2x ?? '',
  isPrepaid: isPrepaidGroup || looks.isPrepaid,
  dateOrder: option.date_order,
  totalRate: Number(option.total_rate) || 0,
  totalHourlyRate: option.is_hourly ? Number(option.total_hourly_rate) || 0 : undefined,
})

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

const hourlyGroups: GroupTitle[] = ['Лицензии', 'Выделенные IP-адреса для VPS', 'VPS', 'Снапшоты VPS', 'Образы VPS']

function toGroup(title: GroupTitle, optionList: ServiceOptionItem[]): ServiceOptionGroup {
  const counted = optionList.filter(({ isPrepaid }) => !isPrepaid)
  const hasHours = hourlyGroups.includes(title)
  const hourly = counted.flatMap(({ totalHourlyRate }) =>
    totalHourlyRate === undefined ? [] : roundUp(totalHourlyRate, 2),
  )
  const supportsHourlyBilling = hasHours && hourly.length > 0 && hourly.length === counted.length
  return {
    title: t(title),
    optionList,
    cost: sum(counted.map(({ totalRate }) => totalRate)),
    hourlyCost: supportsHourlyBilling ? roundTo(sum(hourly), 2) : undefined,
  }
}

/** A product's group of another title stands last. */
const productOrder = () => [
  t('Объектные хранилища S3'),
  t('CDN-ресурсы'),
  t('Кластеры Kubernetes'),
  t('Сетевые диски'),
  t('Балансировщики нагрузки'),
  t('Реестры контейнеров'),
]

/** `productGroups`: what cloud products bill by themselves. Groups without entries are left out. */
export function buildServiceGroups(
  options: readonly NonPlanOption[],
  owners: Owners,
  productGroups: readonly BilledGroup[],
) {
  const placed = options.flatMap((option) => placesOf(option, owners).map((place) => ({ option, place })))
  const groupsOf = (titles: readonly GroupTitle[], isPrepaid: boolean) =>
    titles.map((title) => {
      const own = placed.filter(({ place }) => place.title === title && Boolean(place.isPrepaidGroup) === isPrepaid)
      return toGroup(
        title,
        own.map(({ option, place }) => toItem(option, place)),
      )
    })
  const rank = ({ title }: BilledGroup) => [...productOrder(), title].indexOf(title)
  const hasEntries = ({ optionList }: BilledGroup) => optionList.length > 0

  const additional: ServiceOptionGroup[] = [
    ...groupsOf(additionalOrder, false),
    ...[...productGroups].sort((a, b) => rank(a) - rank(b)),
  ]
  return { prepaid: groupsOf(prepaidOrder, true).filter(hasEntries), additional: additional.filter(hasEntries) }
}
