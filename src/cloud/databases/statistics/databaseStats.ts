/*
 * Fits the console's shared readers of load and statistics to databases: a wrapper picks the
 * client for the service's engine and translates the period before it calls the reader.
 */
import { readMachineLoad, readMachineStats, statsPeriodName, type StatsService } from '@/cloud/console'
import { TimePeriod } from '@/core/constants'
import { createServiceClient } from '@/core/transport/clients'
import type { Service } from '@/service-definitions/cloud.v1'
import {
  MysqlStatisticServiceHttpClient,
  PostgresqlStatisticServiceHttpClient,
} from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { getDatabaseServiceResources, isMysqlService } from '../model/service'

export const toStatsService = (service: Service): StatsService => ({
  id: service.id,
  ...getDatabaseServiceResources(service),
})

/** Nothing is kept for a year. */
const toStatisticPeriod = (period: TimePeriod) => (period === TimePeriod.Year ? 'HOUR' : statsPeriodName(period))

/**
 * The outer call fixes the reader at import; the inner one runs for each request and gets its
 * client then. Whatever is not MySQL goes to the PostgreSQL client, so callers must pass a
 * database service.
 */
const reader = (read: typeof readMachineStats) => (service: Service, period: TimePeriod, options: RequestOptions) =>
  read(
    createServiceClient(
      isMysqlService(service) ? MysqlStatisticServiceHttpClient : PostgresqlStatisticServiceHttpClient,
    ),
    { service_id: service.id, period: toStatisticPeriod(period) },
    options,
  )

export const readDatabaseLoad = reader(readMachineLoad)
export const readDatabaseStats = reader(readMachineStats)
