/** What is measured on a server. "shop-api" misses one point, "no-metrics" has none. */
import { StatisticServiceHttpClient, type ProcessInfo } from '@/service-definitions/vps.v1'
import { refusal } from '../cloud/account'
import { hasSilentAgent, serverOr404 } from '../cloud/servers'
import { datesOf, seriesOf, timesOf, valuesOf } from '../cloud/statistics'
import { implement, type Call } from '../server/implement'
import type { World } from '../server/world'

function meterOf({ id, period }: { id: string; period?: string }, world: World, call: Call) {
  const { hostname, configuration } = serverOr404(world, id, call)
  const times = hostname === 'no-metrics' ? [] : timesOf(period)
  if (hostname === 'shop-api') times.splice(-6, 1)
  return {
    sizes: { cpu_count: 1, memory: 0, disk_size: 0, ...configuration },
    date: datesOf(times),
    values: (name: string, low: number, high: number) => valuesOf(times, hostname + name, low, high),
    series: (name: string, low: number, high: number) => seriesOf(times, hostname + name, low, high),
  }
}
const measured =
  <Reply>(read: (meter: ReturnType<typeof meterOf>) => Reply) =>
  (...request: Parameters<typeof meterOf>) =>
    read(meterOf(...request))

const commands = ['systemd', 'sshd', 'cron', 'rsyslogd', 'nginx', 'nginx', 'php-fpm', 'php-fpm', 'mysqld', 'bash']
function processOf(name: string, index: number): ProcessInfo {
  const [load] = valuesOf([Date.now() * 20], `${name}${index}`, 0, index * 3)
  return {
    pid: 1 + index * 137,
    name,
    cpu_percent: load,
    mem_percent: (index * 1.3).toFixed(1),
    rss: (4 + index * 26) * 2 ** 20,
    virt: (20 + index * 110) * 2 ** 20,
    time_running: 12 + index ** 4,
    nice: name === 'cron' ? 10 : 0,
    state: load > 10 ? 'R' : 'S',
    user: index < 4 ? 'root' : 'www-data',
  }
}

export default implement(StatisticServiceHttpClient, {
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
  getProcessList({ id }, world, call) {
    const server = serverOr404(world, id, call)
    if (hasSilentAgent(server) || server.status !== 'RUNNING') return refusal('GUEST_AGENT_UNAVAILABLE')
    return { processes: { process: commands.map(processOf) } }
  },
})
