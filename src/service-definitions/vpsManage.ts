/** The management service of the package `vps.v1`. Its paths have a prefix of their own: "/v1/vps/{id}" would swallow "network". */
import { aboutMoney, asRead, defineService, get, post, repeatable, type Empty, type Refusal } from './defineService'
import type {
  AddressFamily,
  ConfigurationGroup,
  ConfigurationParams,
  ListRequest,
  Region,
  VpsConfiguration,
  VpsInfo,
} from './vpsRecords'

/**
 * The keys of `variable` match the `variable` of the fields in `SoftwareInfo.field_data`, and a
 * `VariableError` names the same key, which lets a form put the message at the right field.
 */
export interface SoftwareInstallInfo {
  id?: number
  /** Values by the variable's name. */
  variable?: Record<string, string>
}
/**
 * The outer key tells private from public, the inner one how the address is found. A new public
 * IPv6 address is `{ public: { allocate_new: { address_family: 'IP_V6' } } }`; one already owned
 * goes under `existing`.
 */
export type NetworkInterface =
  | { private: { network_id: string; specific: { address: string } } }
  | { public: { allocate_new: { address_family?: AddressFamily } } | { existing: { address: string } } }

/**
 * Every field is optional to the compiler, so the either-or rules noted below are the caller's to
 * keep: giving both a `configuration_id` and `configuration_params` still compiles.
 */
export interface CreateVpsRequest {
  display_name?: string
  hostname?: string
  description?: string
  ssh_keys?: number[]
  password?: string
  zorun_ssh_access_allowed?: boolean
  region?: string
  configuration_group?: string
  /** One of the two. */
  configuration_id?: string
  /**
   * Sizes are in megabytes, so 2 GB of memory is written as 2048.
   */
  configuration_params?: ConfigurationParams
  /** One of the three. */
  software?: SoftwareInstallInfo
  /**
   * The chosen configuration must be large enough for the snapshot, or the order meets
   * `SNAPSHOT_NOT_ENOUGH_CONFIGURATION`.
   */
  snapshot_id?: string
  /**
   * The image has to be in the region of the new server; otherwise `IMAGE_REGION_MISMATCH` comes
   * back.
   */
  image_id?: string
  license_id?: number
  project_id?: string
  ui_pinned?: boolean
  ui_pinned_after_rank?: string
  ui_pinned_before_rank?: string
  network_interfaces?: NetworkInterface[]
  disk_configuration?: { network_disk: { uuid: string } }[]
}
/**
 * Unlike creation, this requires `software` and has no field for a snapshot or an image. Those are
 * put on an existing server by the restore calls of their own services.
 */
export interface ReinstallRequest {
  id: string
  software: SoftwareInstallInfo
  ssh_keys?: number[]
  password?: string
  license_id?: number
}

export interface InsufficientFunds {
  /** The sum is charged at once, rather than having to be on the balance. */
  charge_on_add?: boolean
  needed_balance?: number
}
/**
 * Both texts are optional, so a message in the user's language needs a fallback.
 */
export interface VariableError {
  variable: string
  error_text_ru?: string
  error_text_en?: string
}
/**
 * Widens a refusal with details for two kinds of failure: money and software variables. Both are
 * optional, so branch on the code first and treat the details as extra.
 */
export interface InstallRefusal<Code extends string> extends Refusal<Code> {
  insufficient_funds_error?: InsufficientFunds
  /**
   * The list sits one level down, at `variable_error.error`, and can name several variables at
   * once.
   */
  variable_error?: { error?: VariableError[] }
}

/** Any change of a server may meet these. */
export type VpsActionCode = 'INTERNAL_ERROR' | 'SERVICE_DISABLED' | 'INVALID_STATE'
/**
 * Shared by creating and reinstalling, so a code added here widens both `CreateVpsCode` and
 * `ReinstallCode`, and handlers for both must cover it.
 */
export type InstallCode =
  | 'INVALID_PARAMS'
  | 'INSUFFICIENT_FUNDS'
  | 'INVALID_SECURITY_CONFIGURATION'
  | 'INVALID_PASSWORD'
  | 'BLACKLISTED_PASSWORD'
  | 'SOFTWARE_INVALID_TYPE'
  | 'SOFTWARE_NOT_ENOUGH_RESOURCES'
  | 'SOFTWARE_VARIABLE_REQUIRED'
  | 'SOFTWARE_VARIABLE_INVALID'
  | 'SOFTWARE_TEMPORARY_UNAVAILABLE'
/**
 * Names `INTERNAL_ERROR` and `SERVICE_DISABLED` one by one instead of taking in `VpsActionCode`,
 * which would also bring `INVALID_STATE`, a code about a server that exists already.
 */
export type CreateVpsCode =
  | InstallCode
  | 'INTERNAL_ERROR'
  | 'INVALID_DISPLAY_NAME'
  | 'INVALID_HOSTNAME'
  | 'SERVICE_DISABLED'
  | 'TEMPORARILY_UNAVAILABLE'
  | 'SNAPSHOT_NOT_DONE'
  | 'SNAPSHOT_NOT_ENOUGH_CONFIGURATION'
  | 'INVALID_PRIVATE_NETWORK_CONFIGURATION'
  | 'INVALID_ADDRESS'
  | 'ADDRESS_SUBNET_MISMATCH'
  | 'ADDRESS_ALREADY_RESERVED'
  | 'ADDRESS_UNAVAILABLE'
  | 'INVALID_LINK_SLUG'
  | 'NOT_ENOUGH_SPACE'
  | 'IMAGE_REGION_MISMATCH'
  | 'ADDRESS_NOT_OWNED'
  | 'MULTIPLE_IPS_NOT_SUPPORTED_YET'
  | 'CONFLICTING_NETWORK_FIELDS'
  | 'UNSUPPORTED_IP_VERSION'
export type ReinstallCode = VpsActionCode | InstallCode | 'INVALID_CONFIGURATION'
export type RemoveVpsCode = VpsActionCode | 'IP_LIMIT_EXCEEDED' | 'IMAGE_EXPORT_IN_PROGRESS' | 'ALREADY_REMOVING'
export type ChangeVpsConfigurationCode =
  | VpsActionCode
  | 'INVALID_CONFIGURATION'
  | 'TEMPORARILY_UNAVAILABLE'
  | 'INSUFFICIENT_FUNDS'
/**
 * Used both for giving up an address (`removeIpAddress`) and for taking it off a server
 * (`detachIpAddress`). `INTERNAL_ERROR` is not listed because the reply types of both calls add
 * it.
 */
export type AddressRemovalCode =
  | 'GUEST_OS_REMOVE_IP_ADDRESS_FAILED'
  | 'IP_ADDRESS_HAS_ACTIVE_LICENSE'
  | 'CANNOT_DETACH_LAST_IP_ADDRESS'
  | 'IP_ADDRESS_HAS_PENDING_SOFTWARE'
/**
 * Comes back as `error.domain_error` from `checkSoftwareRequirements`, not as the `code` of a
 * `Refusal`, so the usual refusal handling does not apply.
 */
export type DomainError = 'DOMAIN_NOT_REGISTERED' | 'WRONG_NS_RECORD' | 'DOMAIN_NOT_DELEGATED' | 'DOMAIN_IS_NEW'

/** DELETE: the server's public addresses go with it. RELEASE: they stay on the account. */
export type IpAction = 'DELETE' | 'RELEASE'

/**
 * Changes hands only through `getFileManagerSettings`, which sets `clientCacheable` to false. Ask
 * again for each session instead of keeping a copy.
 */
export interface FileManagerCredentials {
  type: string
  path: string
  host: string
  connection_id: string
  user: string
}

type OfServer = { id: string }
/** The server as it is once the request has been accepted; the outcome comes as a live event. */
export interface VpsReply<Code extends string = never> {
  vps?: VpsInfo
  /**
   * With the default `never` the union shrinks to `VpsActionCode` alone;
   * `VpsReply<'PROJECT_NOT_FOUND'>` allows four codes.
   */
  error?: Refusal<VpsActionCode | Code>
}
export interface CreateVpsResponse {
  vps?: VpsInfo
  error?: InstallRefusal<CreateVpsCode>
}

/**
 * Most actions answer with a `VpsReply`, whose server may still be in a passing state such as
 * `STARTING`, so don't take the reply as proof that the work is done. The calls marked
 * `repeatable` name the end they want, such as a pinned flag or a detached address, so sending
 * them twice asks for the same thing. Weigh that before marking another call: a second reboot
 * would restart the server again. `reserveVpsSubdomain` and `checkSoftwareRequirements` are POSTs
 * that pass `asRead` instead.
 */
export class ManageServiceHttpClient extends defineService('zorun.vps.v1.manage.ManageServiceHttpClient', {
  getList: get<ListRequest, { vps?: VpsInfo[]; total_count?: number }>('/v1/vps/manage/list'),
  getInfo: get<OfServer, { vps?: VpsInfo }>('/v1/vps/manage/server/{id}'),
  createVps: post<CreateVpsRequest, CreateVpsResponse>('/v1/vps/manage/server'),
  /** Status 404: it is gone already. */
  removeVps: post<OfServer & { ip_action: IpAction }, VpsReply<RemoveVpsCode>>(
    '/v1/vps/manage/server/{id}/remove',
    repeatable,
  ),
  updateInfo: post<OfServer & { display_name: string; description?: string }, VpsReply<'INVALID_DISPLAY_NAME'>>(
    '/v1/vps/manage/server/{id}/info',
    repeatable,
  ),
  startVps: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/start'),
  stopVps: post<OfServer & { force?: boolean }, VpsReply>('/v1/vps/manage/server/{id}/stop'),
  rebootVps: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/reboot'),
  /** A hard restart. */
  resetVps: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/reset'),
  unarchive: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/unarchive'),
  reinstall: post<ReinstallRequest, { vps?: VpsInfo; error?: InstallRefusal<ReinstallCode> }>(
    '/v1/vps/manage/server/{id}/reinstall',
  ),
  changeConfiguration: post<
    OfServer & { configuration_id?: string; configuration_params?: ConfigurationParams },
    VpsReply<ChangeVpsConfigurationCode>
  >('/v1/vps/manage/server/{id}/configuration'),
  /** With GUEST_OS_ERROR, `extra` is the public key that the customer has to add by hand. */
  changeSshAccess: post<
    OfServer & { zorun_ssh_access_allowed: boolean },
    { vps?: VpsInfo; error?: Refusal<VpsActionCode | 'GUEST_OS_ERROR'> & { extra?: string } }
  >('/v1/vps/manage/server/{id}/ssh-access', repeatable),
  resetPassword: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/reset-password'),
  startRescue: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/start-rescue'),
  stopRescue: post<OfServer, VpsReply>('/v1/vps/manage/server/{id}/stop-rescue'),
  getFileManagerSettings: get<
    OfServer,
    {
      credentials?: FileManagerCredentials
      /**
       * Both extra codes depend on the server's settings: access is switched on with
       * `changeSshAccess`, and a public address can be added with `attachIpAddress`.
       */
      error?: Refusal<VpsActionCode | 'SSH_ACCESS_NOT_ALLOWED' | 'SSH_ACCESS_REQUIRES_PUBLIC_IP_ADDRESS'>
    }
  >('/v1/vps/manage/server/{id}/file-manager', { defaults: { clientCacheable: false } }),
  /** Addresses travel without their prefix length. */
  attachIpAddress: post<
    OfServer & { ip_address: string },
    VpsReply<'GUEST_OS_ADD_IP_ADDRESS_FAILED' | 'ADDRESS_NOT_OWNED' | 'REGION_MISMATCH'>
  >('/v1/vps/manage/server/{id}/attach-address'),
  detachIpAddress: post<{ ip_address: string }, VpsReply<AddressRemovalCode>>(
    '/v1/vps/manage/detach-address',
    repeatable,
  ),
  attachToPrivateNetwork: post<
    OfServer & { network_id: string; address?: string },
    VpsReply<'NO_AVAILABLE_ADDRESSES' | 'ADDRESS_ALREADY_RESERVED' | 'ADDRESS_UNAVAILABLE' | 'GUEST_OS_ERROR'>
  >('/v1/vps/manage/server/{id}/private-network/{network_id}/attach'),
  detachFromPrivateNetwork: post<OfServer & { network_id: string }, VpsReply<'GUEST_OS_ERROR'>>(
    '/v1/vps/manage/server/{id}/private-network/{network_id}/detach',
    repeatable,
  ),
  changePinned: post<OfServer & { ui_pinned: boolean; after_rank?: string }, VpsReply>(
    '/v1/vps/manage/server/{id}/pin',
    repeatable,
  ),
  bindProject: post<OfServer & { project_id: string }, VpsReply<'PROJECT_NOT_FOUND'>>(
    '/v1/vps/manage/server/{id}/project',
    repeatable,
  ),
  reserveVpsSubdomain: post<Empty, { vps_subdomain?: string }>('/v1/vps/manage/subdomain', asRead),
  getAvailableConfiguration: get<
    Empty,
    { configurations?: VpsConfiguration[]; configuration_groups?: ConfigurationGroup[] }
  >('/v1/vps/manage/configurations', aboutMoney),
  getRegionList: get<Empty, { regions?: Region[] }>('/v1/vps/manage/regions'),
  checkSoftwareRequirements: post<{ info: SoftwareInstallInfo }, { error?: { domain_error?: DomainError } }>(
    '/v1/vps/manage/software-requirements',
    asRead,
  ),
}) {}
