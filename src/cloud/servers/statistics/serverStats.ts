import { StatsPeriod, statsPeriodName, type StatsSeriesSet, type StatsService } from '@/cloud/console'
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
  return [
    { id, period: period === StatsPeriod.Year ? undefined : (statsPeriodName(period) as Period) },
    options,
  ] as const
}

export async function readServerLoad(
  id: string,
  period: StatsPeriod,
  options: RequestOptions,
): Promise<StatsSeriesSet> {
  const service = createServiceClient(StatisticServiceHttpClient)
  const call = callOf(id, period, options)
  const [{ cpu }, { memory }] = await Promise.all([service.getCpu(...call), service.getMemory(...call)])
  return { cpu, memory }
}

export async function readServerStats(
  id: string,
  period: StatsPeriod,
  options: RequestOptions,
): Promise<StatsSeriesSet> {
  const service = createServiceClient(StatisticServiceHttpClient)
  const call = callOf(id, period, options)
  const [load, cpuDetails, loadAverage, usage, disk, network] = await Promise.all([
    readServerLoad(id, period, options),
    service.getCpuDetails(...call),
    service.getLoadAverage(...call),
    service.getDiskUsage(...call),
    service.getDisk(...call),
    service.getNetwork(...call),
  ])
  return {
    ...load,
    cpuDetails,
    loadAverage,
    diskUsage: usage.disk_usage,
    disk: { dataRead: disk.data_read, dataWrite: disk.data_write },
    network: {
      dataRx: network.data_rx,
      dataTx: network.data_tx,
      dataRxPrivate: network.data_rx_private,
      dataTxPrivate: network.data_tx_private,
    },
  }
}
