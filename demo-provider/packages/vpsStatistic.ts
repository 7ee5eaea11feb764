/** What is measured on a server. "shop-api" misses one point, "no-metrics" has none. */
import { StatisticServiceHttpClient, type ProcessInfo } from '@/service-definitions/vps.v1'
import { machineStatistics } from '../cloud/machineStatistics'
import { hasSilentAgent, serverOr404 } from '../cloud/servers'
import { timesOf, valuesOf } from '../cloud/statistics'
import { implement, refuse } from '../server/implement'

/**
 * Supplies machineStatistics with the points in time and the sizes for a server; the handlers it
 * gives back are spread into the service below.
 */
const measurements = machineStatistics(({ id, period }: { id: string; period?: string }, world, call) => {
  const { hostname = '', configuration } = serverOr404(world, id, call)
  const times = hostname === 'no-metrics' ? [] : timesOf(period)
  // Takes out the sixth point from the end, which leaves a gap near the right edge. A list without
  // points would stay empty.
  if (hostname === 'shop-api') times.splice(-6, 1)
  // The defaults stand first so that the server's own configuration overrides them.
  return { name: hostname, times, sizes: { cpu_count: 1, memory: 0, disk_size: 0, ...configuration } }
})

const commands = ['systemd', 'sshd', 'cron', 'rsyslogd', 'nginx', 'nginx', 'php-fpm', 'php-fpm', 'mysqld', 'bash']
/**
 * The figures grow with the place in the list. For the first nginx, at index 4, pid is 549, rss
 * 108 MiB, virt 460 MiB and time_running 268.
 */
function processOf(name: string, index: number): ProcessInfo {
  // One point in time gives one value. The index is joined to the name so that the two nginx
  // entries differ, as 'nginx4' and 'nginx5'.
  const [load] = valuesOf([Date.now() * 20], `${name}${index}`, 0, index * 3)
  return {
    pid: 1 + index * 137,
    name,
    cpu_percent: load,
    mem_percent: index && (index * 1.3).toFixed(1),
    rss: (4 + index * 26) * 2 ** 20,
    virt: (20 + index * 110) * 2 ** 20,
    time_running: 12 + index ** 4,
    nice: name === 'cron' ? 10 : 0,
    state: load > 10 ? 'R' : 'S',
    user: index < 4 ? 'root' : 'www-data',
  }
}

export default implement(StatisticServiceHttpClient, {
  ...measurements,
  getProcessList({ id }, world, call) {
    const server = serverOr404(world, id, call)
    // The list of processes needs a running server whose agent answers; otherwise there is nobody
    // to ask.
    if (hasSilentAgent(server) || server.status !== 'RUNNING') return refuse('GUEST_AGENT_UNAVAILABLE')
    return { processes: { process: commands.map(processOf) } }
  },
})
