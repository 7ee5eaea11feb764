/*
 * Fits a server to the statistics functions of the console: its configuration is reshaped for the
 * charts, and its figures are read for a period. Both reads take their arguments from `callOf`, so
 * they share the same period and cache settings.
 */
import {
  readMachineLoad,
  readMachineStats,
  StatsPeriod,
  statsPeriodName,
  type StatsSeriesSet,
  type StatsService,
} from '@/cloud/console'
import { createServiceClient } from '@/core/transport/clients'
import type { RequestOptions } from '@/service-definitions/request'
import { StatisticServiceHttpClient, type Period, type VpsInfo } from '@/service-definitions/vps.v1'

export const toStatsService = ({ id, configuration }: VpsInfo): StatsService => ({
  id: id ?? '',
  cpuCount: configuration?.cpu_count ?? 0,
  memorySize: configuration?.memory ?? 0,
  diskSize: configuration?.disk_size ?? 0,
})

/** A reply serves for half a minute: switching periods or going from the summary to the page asks nothing again. */
function callOf(id: string, period: StatsPeriod, { signal }: RequestOptions) {
  const options: RequestOptions = {
    signal,
    cacheable: true,
    clientCacheable: { memoryCacheTtl: 30_000, storageCacheTtl: 30_000 },
    backgroundInvalidateCache: false,
  }
  // A year is asked for by leaving the period out; other periods go by their name.
  return [
    { id, period: period === StatsPeriod.Year ? undefined : (statsPeriodName(period) as Period) },
    options,
  ] as const
}

export const readServerLoad = (id: string, period: StatsPeriod, options: RequestOptions) =>
  readMachineLoad(createServiceClient(StatisticServiceHttpClient), ...callOf(id, period, options))

export async function readServerStats(
  id: string,
  period: StatsPeriod,
  options: RequestOptions,
): Promise<StatsSeriesSet> {
  const service = createServiceClient(StatisticServiceHttpClient)
  const call = callOf(id, period, options)
  // Both requests run side by side, and if either fails, the whole read fails: there is no result
  // with only half of the figures.
  const [stats, cpuDetails] = await Promise.all([readMachineStats(service, ...call), service.getCpuDetails(...call)])
  return { ...stats, cpuDetails }
}
