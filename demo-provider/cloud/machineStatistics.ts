/*
 * Turns a machine's name, times and sizes into the replies of seven statistics handlers. A caller
 * supplies only the lookup; each request runs it again, makes a meter from the machine found and
 * lets the handler read its curves from that. Nothing is kept between requests.
 */
import type { Call } from '../server/implement'
import type { World } from '../server/world'
import { datesOf, seriesOf, valuesOf } from './statistics'

interface Machine {
  /** Gives it curves of its own. */
  name: string
  times: number[]
  sizes: { cpu_count: number; memory: number; disk_size: number }
}

const meterOf = ({ name: machine, times, sizes }: Machine) => ({
  sizes,
  date: datesOf(times),
  // The curve is picked by machine and name together, so equal names on one machine ask for the
  // same curve with other bounds. The three load averages use this, each within a narrower range
  // than the last.
  values: (name: string, low: number, high: number) => valuesOf(times, machine + name, low, high),
  series: (name: string, low: number, high: number) => seriesOf(times, machine + name, low, high),
})

/** The handlers that the statistics of servers and of databases have in common. */
export function machineStatistics<Request>(find: (request: Request, world: World, call: Call) => Machine) {
  const measured =
    <Reply>(read: (meter: ReturnType<typeof meterOf>) => Reply) =>
    (request: Request, world: World, call: Call) =>
      read(meterOf(find(request, world, call)))
  // The shares of getCpuDetails all use the curve "cpu". Their first bounds add up to 100
  // (2+1+97+0+0+0) and so do their second ones (45+10+40+3+1+1); idle runs downwards to make room
  // for the rest. Change one pair and another must make up for it.
  return {
    getCpu: measured(({ series, sizes }) => ({ cpu: series('cpu', 3, sizes.cpu_count * 60) })),
    getMemory: measured(({ series, sizes }) => ({ memory: series('memory', sizes.memory * 0.4, sizes.memory * 0.7) })),
    getDiskUsage: measured(({ series, sizes }) => ({
      disk_usage: series('usage', sizes.disk_size * 0.24, sizes.disk_size * 0.26),
    })),
    getDisk: measured(({ series }) => ({ data_read: series('read', 0, 12), data_write: series('write', 0, 30) })),
    getNetwork: measured(({ series }) => ({
      data_rx: series('rx', 1, 20),
      data_tx: series('tx', 2, 60),
      data_rx_private: series('private rx', 0, 8),
      data_tx_private: series('private tx', 0, 5),
    })),
    getLoadAverage: measured(({ date, values }) => ({
      date,
      la1: values('la', 0.1, 1.9),
      la5: values('la', 0.5, 1.4),
      la15: values('la', 0.8, 1.1),
    })),
    getCpuDetails: measured(({ date, values }) => ({
      date,
      user: values('cpu', 2, 45),
      system: values('cpu', 1, 10),
      idle: values('cpu', 97, 40),
      iowait: values('cpu', 0, 3),
      irq: values('cpu', 0, 1),
      softirq: values('cpu', 0, 1),
    })),
  }
}
