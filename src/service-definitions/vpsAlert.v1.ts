/*
 * Covers alerting on servers: policies that hold rules, the history of alerts that went off, and a
 * switch for e-mail notices. A policy is written as a whole draft, and its reply brings either the
 * stored policy or a list of validation errors. The history is fetched by a POST whose body holds
 * the paging and the filters, marked with `asRead`. The three clients share no state.
 */
import { asRead, defineService, del, get, post, put, type Empty } from './defineService'

export type Metric =
  | 'CPU'
  | 'BANDWIDTH_INBOUND'
  | 'BANDWIDTH_OUTBOUND'
  | 'DISK_READ'
  | 'DISK_WRITE'
  | 'MEMORY_UTILIZATION'
  | 'DISK_UTILIZATION'
  | 'LA_1'
  | 'LA_5'
  | 'LA_15'
  | 'BANDWIDTH_INBOUND_PRIVATE'
  | 'BANDWIDTH_OUTBOUND_PRIVATE'
  | 'DISK_SPACE_AVAILABLE'
export type Comparator = 'GREATER' | 'LESSER'
/** How many minutes the condition must hold. */
export type Duration = 'MIN_5' | 'MIN_10' | 'MIN_30' | 'MIN_60'

/** One rule. */
export interface Alert {
  /**
   * Optional because a rule in a new draft has no id yet.
   */
  id?: string
  /** Metric, comparator, threshold and duration: "CPU-GREATER-80-MIN_5". */
  name: string
  metric: Metric
  comparator: Comparator
  threshold: number
  duration: Duration
  sort_weight?: number
}
/** A rule set. */
export interface AlertPolicy {
  id: string
  name: string
  alert?: Alert[]
  /** What it watches: a server's id, or the first of a database's `monitorable_resources`. */
  vps_uuid?: string[]
}
export interface AlertHistoryEntry {
  vps_uuid?: string
  vps_name?: string
  alert_name?: string
  /** Without `date_to` the alert is still active. */
  active_time?: { date_from?: string; date_to?: string }
}
/**
 * Each filter is an object with one key, and several go into the `scope` array: `[{ only_active:
 * {} }, { by_metric: { metric: ['CPU'] } }]` asks for CPU alerts that are still active.
 */
export type AlertScope =
  | { only_active: Empty }
  | { by_vps_uuid: { uuid: string[] } }
  | { by_metric: { metric: Metric[] } }
  | { by_activated_at: { date_from: string; date_to: string } }
export interface AlertHistoryQuery {
  /** From 0. */
  page?: number
  /**
   * With a `page_size` of 20, `page` 2 starts after the first 40 entries.
   */
  page_size?: number
  /** All must hold. */
  scope?: AlertScope[]
}

export type PolicyErrorCode =
  | '_'
  | 'INVALID_POLICY_NAME'
  | 'EMPTY_POLICY'
  | 'INVALID_ALERT_NAME'
  | 'CONDITIONS_ALREADY_EXIST'
  | 'OUT_OF_BOUNDS'
  | 'VPS_NOT_FOUND'
  | 'VPS_ALREADY_HAVE_POLICY'
  | 'MAX_ALERTS_COUNT'
export interface PolicyError {
  /** The part of the request that is wrong; for a rule, its name. */
  name?: string
  code: PolicyErrorCode
}
export interface PolicyReply {
  policy?: AlertPolicy
  /**
   * Holds a list, so one reply can report several wrong parts; there is no single code at this
   * level.
   */
  error?: { validation_errors?: PolicyError[] }
}
/**
 * `Required` reaches the top level only: `alert` and `vps_uuid` must be given, while `id` and
 * `sort_weight` inside a rule stay optional.
 */
export type PolicyDraft = Required<Omit<AlertPolicy, 'id'>>

export class AlertServiceHttpClient extends defineService('zorun.vpsAlert.v1.alert.AlertServiceHttpClient', {
  getAlertHistoryList: post<AlertHistoryQuery, { alert_history?: AlertHistoryEntry[]; count?: number }>(
    '/v1/vps/alert/history',
    asRead,
  ),
}) {}

export class NotificationsServiceHttpClient extends defineService(
  'zorun.vpsAlert.v1.notifications.NotificationsServiceHttpClient',
  {
    getNotificationsStatus: get<Empty, { email?: boolean }>('/v1/vps/alert/notifications'),
    enableNotifications: put<{ type: 'EMAIL' }, object>('/v1/vps/alert/notifications/enable'),
    disableNotifications: put<{ type: 'EMAIL' }, object>('/v1/vps/alert/notifications/disable'),
  },
) {}

/**
 * `updatePolicy` takes the full draft plus the id. To change one rule, load the policy first and
 * send its other rules and servers along.
 */
export class PolicyServiceHttpClient extends defineService('zorun.vpsAlert.v1.policy.PolicyServiceHttpClient', {
  getPolicy: get<{ id: string }, { policy?: AlertPolicy }>('/v1/vps/alert/policy/{id}'),
  getPolicyList: get<Empty, { policy?: AlertPolicy[] }>('/v1/vps/alert/policy'),
  createPolicy: post<PolicyDraft, PolicyReply>('/v1/vps/alert/policy'),
  updatePolicy: put<PolicyDraft & { id: string }, PolicyReply>('/v1/vps/alert/policy/{id}'),
  deletePolicy: del<{ id: string }, object>('/v1/vps/alert/policy/{id}'),
}) {}
