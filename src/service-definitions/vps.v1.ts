/*
 * Binds the HTTP calls for statistics, backups, price calculation, marketplace, networks,
 * snapshots, licences and SSH keys to typed client classes. Each class extends what
 * `defineService` returns for a service name and a table of calls, where an entry pairs a request
 * type and a reply type with a path. The names in braces are fields of the request type, so
 * renaming such a field means changing its path too. Foreseen refusals are part of the reply type,
 * so a caller has to look at the error field before using the rest. The management client and the
 * record types are exported again from here, which lets callers import the whole package from one
 * module.
 */
import {
  aboutMoney,
  asRead,
  defineService,
  del,
  get,
  patch,
  post,
  put,
  type Empty,
  type Refusal,
} from './defineService'
import type { AddressRemovalCode, InsufficientFunds } from './vpsManage'
import type {
  AdditionalIp,
  AddressFamily,
  BackupCopy,
  BackupFile,
  ConfigurationParams,
  ConfiguratorSettings,
  OrderInfo,
  Prices,
  PrivateNetwork,
  ProcessInfo,
  Restore,
  Snapshot,
  SoftwareInfo,
  SoftwareLicense,
  SshKey,
} from './vpsRecords'

export * from './vpsManage'
export * from './vpsRecords'

/**
 * Adds `INTERNAL_ERROR` to the codes that a call names, so `Refused<'KEY_IN_USE'>` allows two
 * codes. Replies intersect it with their success fields; as both sides are optional, the compiler
 * does not rule out a reply with neither.
 */
type Refused<Code extends string> = { error?: Refusal<'INTERNAL_ERROR' | Code> }

export type Period = 'UNKNOWN' | 'HOUR' | 'DAY' | 'WEEK' | 'MONTH'
/** Two lists of one length. */
export interface StatsSeries {
  /**
   * `date[i]` belongs to `value[i]`. Either list may be absent, so give both a fallback before
   * pairing them by index.
   */
  date?: string[]
  value?: number[]
}
/**
 * `id` fills the path. `period` has no placeholder there and may be left out.
 */
type Stats = { id: string; period?: Period }
/**
 * Gives each measure a time axis of its own: `Series<'data_rx' | 'data_tx'>` becomes `{ data_rx?:
 * StatsSeries; data_tx?: StatsSeries }`. Don't read one measure's values against the other's
 * dates.
 */
export type Series<Name extends string> = { [N in Name]?: StatsSeries }
/**
 * Here the measures share one `date` list: `OnOneAxis<'la1' | 'la5'>` has `date`, `la1` and `la5`
 * side by side, read with the same index. A measure must not be called `date`, since its type
 * would then have to be a list of strings and of numbers at once.
 */
export type OnOneAxis<Name extends string> = { date?: string[] } & { [N in Name]?: number[] }

/**
 * The replies come in two shapes, so a chart reader written for `getCpu` can't take the reply of
 * `getCpuDetails`. The process list is wrapped twice, as `processes.process`, and is the one call
 * here with a typed refusal.
 */
export class StatisticServiceHttpClient extends defineService('zorun.vps.v1.statistic.StatisticServiceHttpClient', {
  getCpu: get<Stats, Series<'cpu'>>('/v1/vps/statistic/cpu/{id}'),
  getMemory: get<Stats, Series<'memory'>>('/v1/vps/statistic/memory/{id}'),
  getDisk: get<Stats, Series<'data_read' | 'data_write'>>('/v1/vps/statistic/disk/{id}'),
  getDiskUsage: get<Stats, Series<'disk_usage'>>('/v1/vps/statistic/disk-usage/{id}'),
  getNetwork: get<Stats, Series<'data_rx' | 'data_tx' | 'data_rx_private' | 'data_tx_private'>>(
    '/v1/vps/statistic/network/{id}',
  ),
  getLoadAverage: get<Stats, OnOneAxis<'la1' | 'la5' | 'la15'>>('/v1/vps/statistic/load-average/{id}'),
  getCpuDetails: get<Stats, OnOneAxis<'user' | 'system' | 'idle' | 'iowait' | 'irq' | 'softirq'>>(
    '/v1/vps/statistic/cpu-details/{id}',
  ),
  getProcessList: get<
    { id: string },
    { processes?: { process?: ProcessInfo[] }; error?: Refusal<'_' | 'GUEST_AGENT_UNAVAILABLE'> }
  >('/v1/vps/statistic/processes/{id}'),
}) {}

type OfCopy = { id: string; copy_id: string }
/**
 * `INTERNAL_ERROR` can come as well, because `restoreFile` wraps these codes in `Refused`.
 */
export type RestoreFileCode =
  | 'INVALID_MODE'
  | 'INVALID_PATH_LIST'
  | 'ALREADY_RESTORING'
  | 'INVALID_TARGET'
  | 'REGION_MISMATCH'
  | 'LIVE_RESTORE_WITHOUT_PUBLIC_IP_NOT_SUPPORTED'

/**
 * A restore answers with an order, not with the finished result: its `status` may still be
 * `PROCESSING`, and `getOrders` lists the orders for a later look. `path` is a single folder or
 * file when listing but an array when restoring. `affect_live` is required, so the caller has to
 * decide it each time.
 */
export class BackupServiceHttpClient extends defineService('zorun.vps.v1.backup.BackupServiceHttpClient', {
  getOrders: get<{ limit?: number }, { order?: OrderInfo[] }>('/v1/vps/backup/orders'),
  getAvailableCopies: get<{ filter?: string }, { copy?: BackupCopy[] }>('/v1/vps/backup'),
  getBackupFileList: get<OfCopy & { path: string }, { file?: BackupFile[] }>('/v1/vps/{id}/backup/{copy_id}'),
  restoreFile: post<
    OfCopy & { path: string[]; affect_live: boolean },
    { order?: OrderInfo } & Refused<RestoreFileCode>
  >('/v1/vps/{id}/backup/{copy_id}/file'),
  restoreServer: post<
    OfCopy,
    { order?: OrderInfo } & Refused<'ALREADY_RESTORING' | 'CONFIGURATION_NOT_ENOUGH' | 'REGION_MISMATCH'>
  >('/v1/vps/{id}/backup/{copy_id}/server'),
}) {}

export interface CalculationRequest {
  params: ConfigurationParams
  vps_id?: string
  software_id?: number
  snapshot_id?: string
  image_id?: string
  region?: string
  configuration_group?: string
}
/**
 * The returned `params` may differ from those asked for, and the prices belong to the returned
 * ones. Show these two together.
 */
export interface Calculation extends Prices {
  /** What the back end will sell for the values asked for. */
  params: ConfigurationParams
  settings: ConfiguratorSettings
}

/**
 * `getConfiguratorInfo` needs just a region and a group, so it can set up the sliders before sizes
 * are chosen; `getCalculation` then takes sizes and returns settings again along with the price.
 * Its `success` and `error` are both optional, so test for each.
 */
export class ConfiguratorServiceHttpClient extends defineService(
  'zorun.vps.v1.configurator.ConfiguratorServiceHttpClient',
  {
    getConfiguratorInfo: get<
      { region: string; configuration_group: string },
      { is_available?: boolean; settings?: ConfiguratorSettings }
    >('/v1/vps/configurator/info'),
    getCalculation: get<CalculationRequest, { success?: Calculation; error?: Refusal<'TEMPORARILY_UNAVAILABLE'> }>(
      '/v1/vps/configurator/calculation',
      aboutMoney,
    ),
  },
) {}

export class MarketplaceServiceHttpClient extends defineService(
  'zorun.vps.v1.marketplace.MarketplaceServiceHttpClient',
  {
    /** One filter at a time. */
    getSoftwareList: get<
      { category_name?: string; display_name?: string; is_pinned?: boolean },
      { software?: SoftwareInfo[] }
    >('/v1/vps/marketplace/software/list'),
    getSoftwareInfo: get<{ name: string; version: string }, { software?: SoftwareInfo }>(
      '/v1/vps/marketplace/software/{name}/{version}',
    ),
  },
) {}

/**
 * Lists `INTERNAL_ERROR` itself because `orderIpAddress` uses a plain `Refusal` under `error_v2`.
 * A shared handler that reads `error` would miss these refusals.
 */
export type OrderIpAddressCode =
  | 'INTERNAL_ERROR'
  | 'INSUFFICIENT_FUNDS'
  | 'CUSTOMER_IP_LIMIT_REACHED'
  | 'GUEST_OS_ADD_IP_ADDRESS_FAILED'
  | 'REGION_MISMATCH'
  | 'IP_V6_UNAVAILABLE'
  | 'CUSTOMER_BLOCKED'
export interface NetworkInfo {
  private_network?: PrivateNetwork[]
  additional_ip?: AdditionalIp[]
}

/**
 * `removeIpAddress` finds its target by the address alone, with no server id. A suggested private
 * address can still be refused when it is attached, since attaching has codes for reserved and
 * unavailable addresses.
 */
export class NetworkServiceHttpClient extends defineService('zorun.vps.v1.network.NetworkServiceHttpClient', {
  /** With GUEST_OS_ADD_IP_ADDRESS_FAILED, `message` is the address that was assigned all the same. */
  orderIpAddress: post<
    { id: string; address_family?: AddressFamily },
    { additional_ip?: AdditionalIp; error_v2?: Refusal<OrderIpAddressCode> }
  >('/v1/vps/network'),
  removeIpAddress: del<{ ip_address: string }, { ip_address?: string } & Refused<AddressRemovalCode>>(
    '/v1/vps/network/{ip_address}',
  ),
  /** `vps_id=""` finds the addresses that belong to no server. */
  getNetworkInfo: get<{ filter?: string }, NetworkInfo>('/v1/vps/network'),
  createPrivateNetwork: post<{ region: string }, { network?: PrivateNetwork } & Refused<'LIMIT_REACHED'>>(
    '/v1/vps/private-network',
  ),
  suggestPrivateAddress: post<{ network_id: string; vps_id?: string }, { ip?: string }>(
    '/v1/vps/private-network/{network_id}/suggested-address',
    asRead,
  ),
  removePrivateNetwork: del<{ network_id: string }, Refused<'NETWORK_IN_USE'>>('/v1/vps/private-network/{network_id}'),
}) {}

export type CreateSnapshotCode =
  | 'ALREADY_CREATING'
  | 'INSUFFICIENT_FUNDS'
  | 'UNSUITABLE_VPS_STATUS'
  | 'SERVICE_UNAVAILABLE'
/**
 * `CONFIGURATION_NOT_ENOUGH` can be foreseen from the snapshot's `configuration`: if its
 * `disk_size` is 30720, a server with 20480 is too small.
 */
export type RestoreSnapshotCode =
  | 'SNAPSHOT_NOT_DONE'
  | 'CONFIGURATION_NOT_ENOUGH'
  | 'UNSUITABLE_VPS_STATUS'
  | 'REGION_MISMATCH'

/**
 * `createCalculator` merges two sets of defaults; for a key found in both, the value from
 * `aboutMoney` wins because it is spread last. Its `size` is in another unit than the `disk_size`
 * of the records, so don't compare them directly.
 */
export class SnapshotServiceHttpClient extends defineService('zorun.vps.v1.snapshot.SnapshotServiceHttpClient', {
  getAll: get<Empty, { snapshot?: Snapshot[] }>('/v1/vps/snapshot'),
  /** `consistent`: the server is stopped meanwhile. */
  create: post<
    { vps_id: string; description: string; consistent?: boolean },
    { snapshot?: Snapshot } & Refused<CreateSnapshotCode>
  >('/v1/vps/snapshot'),
  /** `size` in gigabytes. */
  createCalculator: post<{ vps_id: string }, Prices & { price_month_gb?: number; size?: number }>(
    '/v1/vps/snapshot/calculator',
    { defaults: { ...asRead.defaults, ...aboutMoney.defaults } },
  ),
  getAllRestores: get<Empty, { restore?: Restore[] }>('/v1/vps/snapshot/restore'),
  restore: post<{ id: string; vps_id: string }, { restore?: Restore } & Refused<RestoreSnapshotCode>>(
    '/v1/vps/snapshot/{id}/restore',
  ),
  remove: del<{ id: string }, { snapshot?: Snapshot } & Refused<'SNAPSHOT_NOT_DONE' | 'SNAPSHOT_IS_RESTORING'>>(
    '/v1/vps/snapshot/{id}',
  ),
  edit: put<{ id: string; description: string }, { snapshot?: Snapshot }>('/v1/vps/snapshot/{id}'),
}) {}

export class SoftwareLicenseServiceHttpClient extends defineService(
  'zorun.vps.v1.softwareLicense.SoftwareLicenseServiceHttpClient',
  {
    getLicenseInfo: get<{ license_id: number }, { license?: SoftwareLicense }>('/v1/vps/software/license'),
    changeLicensePlan: patch<
      { vps_id: string; license_id: number; new_license_id: number },
      {
        license?: SoftwareLicense
        /**
         * The intersection lets the sum needed travel beside the code. It stays optional, so
         * `INSUFFICIENT_FUNDS` has to be handled without it too.
         */
        error?: Refusal<'INTERNAL_ERROR' | 'INSUFFICIENT_FUNDS' | 'SERVICE_DISABLED'> & {
          insufficient_funds_error?: InsufficientFunds
        }
      }
    >('/v1/vps/software/license/{vps_id}'),
  },
) {}

/**
 * `update` takes a name but no key text, so replacing a key means adding a new one and removing
 * the old, which is refused with `KEY_IN_USE` while it is in use.
 */
export class SshKeyServiceHttpClient extends defineService('zorun.vps.v1.sshKey.SshKeyServiceHttpClient', {
  add: post<
    { name: string; public_key: string },
    { key?: SshKey } & Refused<'INVALID_NAME' | 'KEY_EXISTS' | 'INVALID_PUBLIC_KEY'>
  >('/v1/vps/sshKey'),
  getAll: get<Empty, { keys?: SshKey[] }>('/v1/vps/sshKey'),
  remove: del<{ id: number }, Refused<'KEY_IN_USE'>>('/v1/vps/sshKey/{id}'),
  update: put<{ id: number; name: string }, { key?: SshKey } & Refused<'INVALID_NAME'>>('/v1/vps/sshKey/{id}'),
}) {}
