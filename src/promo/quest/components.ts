/** What a project is built of, what that costs in credits, and how it is sent. */
import { t } from '@/core/text/i18n'
import type { ComponentType, SubmitExerciseRequest, SubmitExerciseResponse } from '@/service-definitions/promo.v1'
import { roundTo } from '@/uikit/text/formatters'

/**
 * The ranges and prices of what can be set for each kind. The price is per unit, not per step: 4
 * CPU cost 4 × 5 = 20 credits, though the step is 2. An empty entry means that nothing is counted
 * in units: DBAAS is priced by its preset, the others by flatPrices. The order of the keys is also
 * the order of componentKinds.
 */
export const NY2027_COMPONENT_LIMITS = {
  SERVER: { CPU: { min: 2, max: 64, step: 2, price: 5 }, RAM: { min: 2, max: 256, step: 2, price: 5 } },
  NAS: { DISK: { min: 0, max: 5_000, step: 50, price: 4 } },
  S3: { DISK: { min: 0, max: 2_000_000, step: 50, price: 0.12 } },
  DBAAS: {},
  BANDWIDTH: { BANDWIDTH: { min: 0, max: 10_000, step: 100, price: 0.04 } },
  CDN: { BANDWIDTH: { min: 0, max: 50_000, step: 100, price: 0.2 } },
  IPV6: {},
  BACKUP: {},
  VPN: {},
}

export const presetPrices = { SMALL: 50, MEDIUM: 150, LARGE: 200 }

export type Ny2027ComponentKind = keyof typeof NY2027_COMPONENT_LIMITS
export type Amount = 'CPU' | 'RAM' | 'DISK' | 'BANDWIDTH'
/** What the player sets of a component. A kind reads only those that its limits name. */
export type Parameters = Record<Amount, number> & { PRESET: keyof typeof presetPrices }

export interface ProjectComponent {
  kind: Ny2027ComponentKind
  parameters: Parameters
}

/**
 * A kind listed here never reaches the sum over its limits, so giving it a priced amount above
 * would not change its cost.
 */
const flatPrices: Partial<Record<Ny2027ComponentKind, number>> = { IPV6: 10, BACKUP: 30, VPN: 40 }

/**
 * The cast is needed because Object.keys is typed as returning plain strings.
 */
export const componentKinds = Object.keys(NY2027_COMPONENT_LIMITS) as Ny2027ComponentKind[]

/**
 * Makes a new object on each call, so components don't share one that is later changed. The
 * amounts are the lowest that the limits allow, yet a new DBAAS already costs 50 through its SMALL
 * preset.
 */
export const startingParameters = (): Parameters => ({ CPU: 2, RAM: 2, DISK: 0, BANDWIDTH: 0, PRESET: 'SMALL' })

/**
 * Gives an empty list for a kind without amounts. The cast restores the names that Object.entries
 * loses.
 */
export const limitsOf = (kind: Ny2027ComponentKind) =>
  Object.entries(NY2027_COMPONENT_LIMITS[kind]) as [Amount, Record<'min' | 'max' | 'step' | 'price', number>][]

/**
 * Prices such as 0.12 and 0.04 have no exact binary form, so sums could otherwise end in stray
 * decimals.
 */
const rounded = (credits: number) => roundTo(credits, 2)

/**
 * Takes the preset price first, then a flat price, and only then adds up amount × price: 50 of
 * DISK cost 200 in NAS but 6 in S3. The amounts are not held to their limits here.
 */
export function calculateComponentCost({ kind, parameters }: ProjectComponent) {
  if (kind === 'DBAAS') return presetPrices[parameters.PRESET]
  return (
    flatPrices[kind] ?? rounded(limitsOf(kind).reduce((sum, [name, { price }]) => sum + parameters[name] * price, 0))
  )
}

/**
 * An empty project costs 0. The sum is rounded again, because adding rounded costs can bring stray
 * decimals back.
 */
export const projectCost = (project: ProjectComponent[]) =>
  rounded(project.reduce((sum, component) => sum + calculateComponentCost(component), 0))

const picture = (name: string) => `/assets/promo/new-year-2027/ny-2027-servises-${name}.png`

/**
 * The wire name is the one the service uses: toErrorEntries finds a title by it. The Record type
 * makes the compiler ask for an entry when a kind is added.
 */
export const catalogue = (): Record<
  Ny2027ComponentKind,
  { wire: ComponentType; title: string; description: string; src: string; alt: string }
> => ({
  SERVER: {
    wire: 'COMPONENT_TYPE_SERVER_COMPUTE',
    title: t('Сервер (compute)'),
    description: 'CPU + RAM',
    src: picture('server'),
    alt: t('Сервер'),
  },
  NAS: {
    wire: 'COMPONENT_TYPE_NETWORK_DISK_SSD',
    title: t('Сетевые диски (SSD)'),
    description: t('Блочное хранилище'),
    src: picture('disk'),
    alt: t('Диск'),
  },
  S3: { wire: 'COMPONENT_TYPE_S3', title: 'S3', description: t('Объектное хранилище'), src: picture('s3'), alt: 'S3' },
  DBAAS: {
    wire: 'COMPONENT_TYPE_DBAAS',
    title: 'DBaaS',
    description: t('Управляемая БД'),
    src: picture('dbaas'),
    alt: 'DBaaS',
  },
  BANDWIDTH: {
    wire: 'COMPONENT_TYPE_BANDWIDTH',
    title: t('Канал связи'),
    description: t('Пропускная способность'),
    src: picture('speed'),
    alt: t('Пропускная способность'),
  },
  CDN: {
    wire: 'COMPONENT_TYPE_CDN',
    title: 'CDN',
    description: t('Раздача контента'),
    src: picture('cdn'),
    alt: 'CDN',
  },
  IPV6: {
    wire: 'COMPONENT_TYPE_IPV6',
    title: 'IPv6',
    description: t('Публичная адресация'),
    src: picture('ips'),
    alt: t('IP-адреса'),
  },
  BACKUP: {
    wire: 'COMPONENT_TYPE_BACKUPS',
    title: t('Бэкапы'),
    description: t('Резервное копирование'),
    src: picture('backups'),
    alt: t('Резервные копии'),
  },
  VPN: {
    wire: 'COMPONENT_TYPE_VPN_PRIVATE_NETWORK',
    title: t('VPN/Приватная сеть'),
    description: t('Изолированный доступ'),
    src: picture('vpn'),
    alt: t('Приватная сеть'),
  },
})

/**
 * Builds the one request field that belongs to the kind. The submit in the quest store merges
 * these fields into one object, so of two components of the same kind only the last would be sent.
 * Kinds without settings send an empty object, whose presence is the message.
 */
export function toRequestField({ kind, parameters: { CPU, RAM, DISK, BANDWIDTH, PRESET } }: ProjectComponent) {
  const fields: Record<Ny2027ComponentKind, Partial<SubmitExerciseRequest>> = {
    SERVER: { server_compute: { cpu_cores: CPU, ram_gb: RAM } },
    NAS: { network_disk: { volume_gb: DISK } },
    S3: { s3: { volume_gb: DISK } },
    DBAAS: { dbaas: { size: `DBAAS_SIZE_${PRESET}` } },
    BANDWIDTH: { bandwidth: { bandwidth_mbps: BANDWIDTH } },
    CDN: { cdn: { bandwidth_mbps: BANDWIDTH } },
    IPV6: { ipv6: {} },
    BACKUP: { backups: {} },
    VPN: { vpn: {} },
  }
  return fields[kind]
}

/**
 * An unknown component type gets the general title, and a missing or empty message the general
 * text, so no entry is blank.
 */
export const toErrorEntries = ({ errors = [] }: NonNullable<SubmitExerciseResponse['component_errors']>) =>
  errors.map(({ component_type, message }) => ({
    title: Object.values(catalogue()).find(({ wire }) => wire === component_type)?.title ?? t('Компонент'),
    message: message || t('Компонент настроен неверно'),
  }))
