/*
 * Types and HTTP clients for load balancers: the balancers, their target groups, the choices and
 * prices offered before creation, and traffic statistics. Each class extends what `defineService`
 * makes of a service name and a table of calls, and a call ties its request and reply types to a
 * path. Placeholders such as `{balancer_id}` bear the names of request fields, so the two must be
 * renamed together. Replies hold an optional `error` whose codes are narrowed for the call, and
 * callers have to look at it before they use the result.
 */
import type { RankUpdate } from './cloudProtected.v1'
import {
  asRead,
  aboutMoney,
  defineService,
  del,
  get,
  patch,
  post,
  put,
  type Empty,
  type Refusal,
} from './defineService'
import type { ListRequest, Region } from './vpsRecords'

export type BalancerStatus = 'CREATING' | 'RUNNING' | 'ERROR' | 'DELETING'
export type BalancerType = 'L4' | 'L7'
export type AccessType = 'PUBLIC' | 'PRIVATE'
export type TargetHealth = 'UNKNOWN' | 'AVAILABLE' | 'UNAVAILABLE' | 'DELETED'
export type IpAction = 'DELETE' | 'KEEP'

export interface IpAddress {
  address: string
  type?: 'IPV4_PUBLIC' | 'IPV4_PRIVATE'
}
/**
 * `id` is the one field a reader can count on. The same type serves the list, the single read and
 * the replies to creation, project binding and pinning.
 */
export interface Balancer {
  id: string
  name?: string
  description?: string
  status?: BalancerStatus
  type?: BalancerType
  access_type?: AccessType
  source?: 'PANEL' | 'KUBERNETES'
  region?: string
  ip_address?: IpAddress[]
  /** The cluster that has made it. */
  kubernetes_cluster?: { id?: string; name?: string }
  kubernetes_notice_closed?: boolean
  project_id?: string
  project_name?: string
  resources_total?: number
  resources_healthy?: number
  price_day?: number
  created_at?: string
  ui_pinned?: boolean
  ui_pin_changed_at?: string
  /**
   * Text, not a number. `updateBalancerDisplayRank` can refuse with BALANCER_NOT_PINNED, so a rank
   * is changed on pinned balancers.
   */
  display_rank?: string
}

export interface HealthCheck {
  enabled?: boolean
  type?: 'TCP' | 'HTTP'
  /** Absent: the targets' port. */
  port?: number
  interval_sec?: number
  timeout_sec?: number
}
export interface Target {
  /** Absent until the service has taken it. */
  id?: string
  type: 'VPS' | 'EXTERNAL_IP'
  /** Of a server, as is `slug`. */
  service_id?: string
  slug?: string
  ip?: string
  name?: string
  health?: TargetHealth
}
/**
 * Sent when a balancer is created and when a group is created or updated. Since all fields are
 * optional, the compiler doesn't notice a forgotten port or name; the caller has to.
 */
export interface TargetGroupDraft {
  id?: string
  name?: string
  listen_port?: number
  target_port?: number
  algorithm?: 'ROUND_ROBIN' | 'LEAST_CONNECTIONS'
  health_check?: HealthCheck
  target?: Target[]
}
/**
 * A received group also passes for a draft, so handing one straight to `updateTargetGroup`
 * compiles, with its status and counters included. Build the draft field by field instead.
 */
export interface TargetGroup extends TargetGroupDraft {
  id: string
  status?: 'READY' | 'CREATING' | 'DELETING'
  resources_total?: number
  resources_healthy?: number
  /** Never sent back. */
  proxy_protocol_v2?: boolean
}
/** `value` is a server's id or the address. */
export interface NewTarget {
  /**
   * Decides how `value` is read: an id for VPS, an address for EXTERNAL_IP. Taken from `Target`,
   * so that a new kind reaches both types.
   */
  type: Target['type']
  value: string
  name?: string
}

export interface AvailableTarget {
  service_id: string
  name?: string
  ip?: string
  region?: string
  running?: boolean
  /** Those that it serves already. */
  balancer?: { name?: string }[]
}
/**
 * Serves two cases: an existing group, found by its ids, and a balancer still being configured,
 * which has just a region and an access type. The refusals of `getAvailableTargets` cover both.
 */
export interface TargetQuery {
  balancer_id?: string
  group_id?: string
  region?: string
  access_type?: AccessType
}
export type LbRegion = Pick<Region, 'id' | 'name' | 'name_en' | 'country' | 'available'>
export interface LbPrivateNetwork {
  subnet?: string
  mask?: number
  suggested_ip?: string
}
export interface LbPrice {
  /** The balancer comes first; the title of a new public address holds "IPv4". */
  item?: { title?: string; price_day?: number; price_month?: number }[]
  total_month?: number
}
export interface LbLimits {
  max_balancers?: number
  reserved_listen_port?: number[]
}
/**
 * A whole series can be missing, and so can the `value` of a point; neither is the same as zero.
 */
export type LbStatistic = Partial<
  Record<'traffic_rx' | 'traffic_tx' | 'requests' | 'connections', { timestamp?: string; value?: number }[]>
>

/**
 * Creation extends this type, so what was priced can be spread into `CreateBalancerRequest`
 * unchanged and the two can't drift apart.
 */
export interface PriceRequest {
  type: BalancerType
  access_type: AccessType
  region: string
  /** Absent: a new public address. */
  ip_address?: string
}
export interface CreateBalancerRequest extends PriceRequest {
  name: string
  description?: string
  target_group: TargetGroupDraft[]
  project_id?: string
  ui_pinned?: boolean
  ui_pinned_after_rank?: string
}

type NotFound = 'BALANCER_NOT_FOUND'
type NotReady = 'BALANCER_NOT_READY'
type Managed = 'BALANCER_MANAGED_BY_KUBERNETES'
type NameCode = 'INVALID_NAME' | 'INVALID_DESCRIPTION'
type TargetCode = 'INVALID_IP' | 'TARGET_NOT_AVAILABLE' | 'TARGET_ALREADY_EXISTS'
type SettingsCode = 'INVALID_PORT' | 'PORT_ALREADY_USED' | 'PORT_RESERVED' | 'INVALID_HEALTH_CHECK' | TargetCode
/**
 * Has no code for a missing balancer or group: `createTargetGroup` adds BALANCER_NOT_FOUND,
 * `updateTargetGroup` adds GROUP_NOT_FOUND.
 */
type GroupCode = 'INVALID_NAME' | 'NAME_ALREADY_EXISTS' | SettingsCode | NotReady | Managed
type CreateCode =
  | 'INSUFFICIENT_FUNDS'
  | 'LIMIT_REACHED'
  | 'REGION_NOT_FOUND'
  | 'SUBNET_EXHAUSTED'
  | 'IP_NOT_AVAILABLE'
  | 'PROJECT_NOT_FOUND'
  | 'GROUP_NAME_ALREADY_EXISTS'
  | 'TYPE_NOT_SUPPORTED'
  | NameCode
  | SettingsCode
/**
 * `Outcome` accepts codes from this union alone, so a new refusal must be added here, directly or
 * through one of the unions above, before a call can list it.
 */
export type LbErrorCode =
  | CreateCode
  | GroupCode
  | NotFound
  | 'INTERNAL_ERROR'
  | 'INVALID_FILTER'
  | 'INVALID_SORT'
  | 'BALANCER_NOT_PINNED'
  | 'BALANCER_NOT_MANAGED_BY_KUBERNETES'
  | 'GROUP_NOT_FOUND'
  | 'TARGETS_CHANGED'
  | 'TARGET_NOT_FOUND'
  | 'TARGET_NOT_EXTERNAL'

/**
 * Adds INTERNAL_ERROR to whatever a call lists: `Outcome<NotFound | Managed>` allows three codes,
 * and a bare `Outcome` allows that one, as `never` vanishes from a union.
 */
interface Outcome<Code extends LbErrorCode = never> {
  error?: Refusal<Code | 'INTERNAL_ERROR'>
}
type Read<Data, Code extends LbErrorCode = never> = Outcome<Code> & { data?: Data }
type OfBalancer = { balancer_id: string }
type OfGroup = OfBalancer & { group_id: string }
type OfTarget = OfGroup & { target_id: string }

/**
 * Results sit in different places: `createBalancer` answers with `balancer` at the top level,
 * `bindProject` with the balancer itself as `success`, `changePinned` with `success.balancer`, and
 * the reads under `data`. Deletion requires `ip_action`, so the caller must decide what becomes of
 * the address.
 */
export class BalancerServiceHttpClient extends defineService('zorun.lb.v1.balancer.BalancerServiceHttpClient', {
  createBalancer: post<CreateBalancerRequest, Outcome<CreateCode> & { balancer?: Balancer }>('/v1/lb/balancer'),
  getBalancer: get<OfBalancer, Read<{ balancer?: Balancer; target_group?: TargetGroup[] }, NotFound>>(
    '/v1/lb/balancer/{balancer_id}',
  ),
  getBalancerList: get<ListRequest, Read<{ balancer?: Balancer[]; total?: number }, 'INVALID_FILTER' | 'INVALID_SORT'>>(
    '/v1/lb/balancer',
  ),
  updateBalancer: put<OfBalancer & { name: string; description: string }, Outcome<NotFound | NameCode>>(
    '/v1/lb/balancer/{balancer_id}',
  ),
  deleteBalancer: del<OfBalancer & { ip_action: IpAction }, Outcome<NotFound | Managed>>(
    '/v1/lb/balancer/{balancer_id}',
  ),
  bindProject: put<
    OfBalancer & { project_id: string },
    Outcome<NotFound | 'PROJECT_NOT_FOUND'> & { success?: Balancer }
  >('/v1/lb/balancer/{balancer_id}/project'),
  changePinned: put<
    OfBalancer & { pinned: boolean; after_rank?: string },
    Outcome<NotFound> & { success?: { balancer?: Balancer } }
  >('/v1/lb/balancer/{balancer_id}/pin'),
  updateBalancerDisplayRank: put<
    OfBalancer & RankUpdate,
    Read<{ display_rank?: string }, NotFound | 'BALANCER_NOT_PINNED'>
  >('/v1/lb/balancer/{balancer_id}/display-rank'),
  updateKubernetesNoticeClosed: put<
    OfBalancer & { closed: boolean },
    Outcome<NotFound | 'BALANCER_NOT_MANAGED_BY_KUBERNETES'>
  >('/v1/lb/balancer/{balancer_id}/kubernetes-notice'),
}) {}

/**
 * `getPrice` is a POST that reads, so it is given the defaults of `asRead` explicitly, with those
 * of `aboutMoney` spread after them: where both set the same option, the latter wins.
 */
export class ConfiguratorServiceHttpClient extends defineService(
  'zorun.lb.v1.configurator.ConfiguratorServiceHttpClient',
  {
    getRegions: get<Empty, Read<{ region?: LbRegion[] }>>('/v1/lb/configurator/regions'),
    getFreeIpList: get<{ region: string }, Read<{ ip_address?: IpAddress[] }, 'REGION_NOT_FOUND'>>(
      '/v1/lb/configurator/free-ip-list',
    ),
    getPrivateNetwork: get<{ region: string }, Read<LbPrivateNetwork, 'REGION_NOT_FOUND'>>(
      '/v1/lb/configurator/private-network',
    ),
    checkPrivateIp: get<
      { region: string; ip: string },
      Read<{ available?: boolean }, 'REGION_NOT_FOUND' | 'INVALID_IP'>
    >('/v1/lb/configurator/private-ip-check'),
    getAvailableTargets: get<
      TargetQuery,
      Read<{ target?: AvailableTarget[] }, NotFound | 'GROUP_NOT_FOUND' | 'REGION_NOT_FOUND'>
    >('/v1/lb/configurator/available-targets'),
    getPrice: post<PriceRequest, Read<LbPrice, 'REGION_NOT_FOUND'>>('/v1/lb/configurator/price', {
      defaults: { ...asRead.defaults, ...aboutMoney.defaults },
    }),
    getLimits: get<Empty, Read<LbLimits>>('/v1/lb/configurator/limits'),
  },
) {}

export class StatisticServiceHttpClient extends defineService('zorun.lb.v1.statistic.StatisticServiceHttpClient', {
  /** `period`: "HOUR", "DAY", "WEEK" or "MONTH". */
  getStatistic: get<OfBalancer & { period: string }, Read<LbStatistic, NotFound | NotReady>>(
    '/v1/lb/statistic/{balancer_id}',
  ),
}) {}

/**
 * `addTargets` takes `NewTarget` items, whereas the group calls take a draft with `Target` items.
 * `updateTarget` changes an address or a name and can refuse a server with TARGET_NOT_EXTERNAL;
 * its PATCH shares a path with the DELETE of `removeTarget`.
 */
export class TargetGroupServiceHttpClient extends defineService(
  'zorun.lb.v1.targetGroup.TargetGroupServiceHttpClient',
  {
    createTargetGroup: post<OfBalancer & { target_group: TargetGroupDraft }, Outcome<NotFound | GroupCode>>(
      '/v1/lb/balancer/{balancer_id}/group',
    ),
    updateTargetGroup: put<OfGroup & { target_group: TargetGroupDraft }, Outcome<'GROUP_NOT_FOUND' | GroupCode>>(
      '/v1/lb/balancer/{balancer_id}/group/{group_id}',
    ),
    deleteTargetGroup: del<OfGroup, Outcome<'GROUP_NOT_FOUND' | Managed>>(
      '/v1/lb/balancer/{balancer_id}/group/{group_id}',
    ),
    addTargets: post<
      OfGroup & { target: NewTarget[] },
      Outcome<'GROUP_NOT_FOUND' | 'TARGETS_CHANGED' | TargetCode | Managed>
    >('/v1/lb/balancer/{balancer_id}/group/{group_id}/targets'),
    removeTarget: del<OfTarget, Outcome<'GROUP_NOT_FOUND' | 'TARGET_NOT_FOUND' | Managed>>(
      '/v1/lb/balancer/{balancer_id}/group/{group_id}/targets/{target_id}',
    ),
    updateTarget: patch<
      OfTarget & Pick<Target, 'ip' | 'name'>,
      Outcome<'GROUP_NOT_FOUND' | 'TARGET_NOT_FOUND' | 'TARGET_NOT_EXTERNAL' | 'INVALID_IP' | NotReady | Managed>
    >('/v1/lb/balancer/{balancer_id}/group/{group_id}/targets/{target_id}'),
  },
) {}
