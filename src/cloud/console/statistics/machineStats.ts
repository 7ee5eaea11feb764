/** The back ends of servers and of databases measure alike; only their requests differ. */
import type { RequestOptions } from '@/service-definitions/request'
import type { Series } from '@/service-definitions/vps.v1'
import type { StatsSeriesSet } from './machineCharts'

type Measure<Request, Reply> = (request: Request, options: RequestOptions) => Promise<Reply>
interface Meter<Request> {
  getCpu: Measure<Request, Series<'cpu'>>
  getMemory: Measure<Request, Series<'memory'>>
  getLoadAverage: Measure<Request, StatsSeriesSet['loadAverage']>
  getDiskUsage: Measure<Request, Series<'disk_usage'>>
  getDisk: Measure<Request, Series<'data_read' | 'data_write'>>
  getNetwork: Measure<Request, Series<'data_rx' | 'data_tx' | 'data_rx_private' | 'data_tx_private'>>
}
type Call<Request> = [request: NoInfer<Request>, options: RequestOptions]

/** For the summary on a service's page. */
export async function readMachineLoad<Request>(meter: Meter<Request>, ...call: Call<Request>): Promise<StatsSeriesSet> {
  const [{ cpu }, { memory }] = await Promise.all([meter.getCpu(...call), meter.getMemory(...call)])
  return { cpu, memory }
}

/** All but the processor's details. */
export async function readMachineStats<Request>(
  meter: Meter<Request>,
  ...call: Call<Request>
): Promise<StatsSeriesSet> {
  const [load, loadAverage, usage, disk, network] = await Promise.all([
    readMachineLoad(meter, ...call),
    meter.getLoadAverage(...call),
    meter.getDiskUsage(...call),
    meter.getDisk(...call),
    meter.getNetwork(...call),
  ])
  return {
    ...load,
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
