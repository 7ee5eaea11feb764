/*
 * Binds the calls under `/v1/vps-protected`: download orders for backups, a check of who owned a
 * removed server, address limits, prices by region and the display order of servers. The price
 * calls pass `aboutMoney`, and the rank call borrows its request and reply types from the cloud
 * service.
 */
import type { RankReply, RankUpdate } from './cloudProtected.v1'
import { aboutMoney, defineService, get, post, type Empty, type Refusal } from './defineService'

export type CheckBackupCode =
  | 'INTERNAL_ERROR'
  | 'INVALID_IP'
  | 'INVALID_NONCE'
  | 'NONCE_ALREADY_USED'
  | 'RATE_LIMIT_EXCEEDED'
  | 'INVALID_PROOF'
  | 'FEATURE_DISABLED'
  | 'BACKUPS_NOT_FOUND'

/**
 * `createDownloadOrder` returns just an id; the order's progress is in the `OrderInfo` records.
 * For `checkBackup`, give either `password` or `signed_nonce`, though the type enforces neither. A
 * nonce works once, so a new attempt needs a fresh signature.
 */
export class BackupServiceHttpClient extends defineService('zorun.vpsProtected.v1.backup.BackupServiceHttpClient', {
  createDownloadOrder: post<
    { copy_id: string; path: string[] },
    { order_id?: string; error?: Refusal<'INTERNAL_ERROR' | 'INVALID_PATH_LIST'> }
  >('/v1/vps-protected/backup/download-orders'),
  /** Proves that a removed server was the customer's: by its root password or by a signature. */
  checkBackup: post<
    { ip: string; password?: string; signed_nonce?: { nonce: string; sshsig: string } },
    { ok?: boolean; error?: Refusal<CheckBackupCode> }
  >('/v1/vps-protected/backup/check'),
}) {}

export type CustomerLimitType =
  | 'CUSTOMER_LIMIT_TYPE_UNSPECIFIED'
  | 'CUSTOMER_LIMIT_TYPE_PUBLIC_IP_ADDRESS'
  | 'CUSTOMER_USED_PUBLIC_ADDRESS'
/**
 * `limit` may be absent, which is not the same as 0. Find an entry by its `type`, not by its
 * position.
 */
export interface NetworkLimits {
  limits?: { type: CustomerLimitType; limit?: number }[]
}
/** By region. */
type ByRegion<Price extends string> = { pricing?: Record<string, { [P in Price]?: number } | undefined> }
/**
 * Keyed by region: `pricing?.[region]?.price_ipv4_per_day`. The lookup can give `undefined`, so a
 * region without a price needs handling.
 */
export type NetworkPricing = ByRegion<'price_ipv4_per_hour' | 'price_ipv4_per_day' | 'price_ipv4_per_month'>
/**
 * These prices are per gigabyte while `disk_size` is in megabytes, so convert before multiplying.
 */
export type ArchivedVpsPricing = ByRegion<'price_gb_per_hour' | 'price_gb_per_day' | 'price_gb_per_month'>

export class NetworkServiceHttpClient extends defineService('zorun.vpsProtected.v1.network.NetworkServiceHttpClient', {
  getLimits: get<Empty, NetworkLimits>('/v1/vps-protected/network/limits'),
  getNetworkPricing: get<Empty, NetworkPricing>('/v1/vps-protected/network/pricing', aboutMoney),
}) {}

export class VpsServiceHttpClient extends defineService('zorun.vpsProtected.v1.vps.VpsServiceHttpClient', {
  updateVpsDisplayRank: post<RankUpdate & { vps_id: string }, RankReply>('/v1/vps-protected/vps/{vps_id}/display-rank'),
  getArchivedVpsPricing: get<Empty, ArchivedVpsPricing>('/v1/vps-protected/vps/archive/pricing', aboutMoney),
}) {}
