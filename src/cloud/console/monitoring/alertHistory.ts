import { dayMs, providerZone } from '@/core/constants'
import { formatDate, providerDay } from '@/core/text/dates'
import { providerNow } from '@/core/transport/serverClock'
import type { AlertHistoryQuery, AlertScope, Metric } from '@/service-definitions/vpsAlert.v1'

export const alertsPerPage = 50

interface AlertFilter {
  /** The first page is 1. */
  page: number
  resourceIds: string[]
  metrics: Metric[]
  /** How many days before today the window begins; null for all time. */
  days: number | null
}

const midnight = (daysAgo: number) =>
  new Date(`${providerDay(providerNow() - daysAgo * dayMs)}T00:00${providerZone}`).toISOString()

export function toHistoryQuery({ page, resourceIds, metrics, days }: AlertFilter): AlertHistoryQuery {
  const scope: AlertScope[] = []
  if (resourceIds.length) scope.push({ by_vps_uuid: { uuid: resourceIds } })
  if (metrics.length) scope.push({ by_metric: { metric: metrics } })
  // The back end counts `date_to` as a whole day.
  if (days !== null) scope.push({ by_activated_at: { date_from: midnight(days), date_to: midnight(0) } })
  return { page: page - 1, page_size: alertsPerPage, scope }
}

const halfYear = 182 * dayMs

export const formatAlertTime = (time = '') =>
  formatDate(time, Date.now() - Date.parse(time) >= halfYear ? 'dd MMM yyyy' : 'dd MMM HH:mm')
