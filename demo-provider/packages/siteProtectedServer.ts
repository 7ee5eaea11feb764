/** The dedicated servers of a hosting account, and the pictures of their load. */
import { ServerServiceHttpClient, type ServerInfo } from '@/service-definitions/siteProtected.v1'
import { implement, implementPath, type Call } from '../server/implement'
import type { World } from '../server/world'

/**
 * Only the name and date vary; the hardware is the same for each server. The storage size is in
 * bytes, 960 times 1024 cubed.
 */
const server = (name: string, create_date: string): ServerInfo => ({
  name,
  create_date,
  cpu: { model: 'Intel Xeon E-2388G', cores: 8, frequency: '3200' },
  hardware: { memory_total: '65536' },
  memory: ['[empty]', 'DDR4', '[empty]', 'DDR4'].map((type) => ({ type })),
  motherboard: { vendor: 'Supermicro', model: 'X12STH-F' },
  network: [{ name: 'eth0', ip: '198.51.100.77' }],
  software_version: { Apache: '2.4.62', MySQL: '8.0.39', Nginx: '1.26.2' },
  storage: [1, 2].map(() => ({ model: 'NVMe PM9A3', size: 960 * 1024 ** 3 })),
})

/**
 * The list is built anew on each call, so changes to a returned server are not kept. Outside the
 * demo world it is empty, and findServer then fails with 404 for any name.
 */
const servers = ({ kind }: World) =>
  kind === 'demo' ? [server('ds101', '2021-06-01'), server('ds187', '2023-02-14'), server('ds242', '2025-09-03')] : []
const findServer = (world: World, name: string, call: Call) =>
  servers(world).find((known) => known.name === name) ?? call.fail(404)

/**
 * Pairs of type and optional subtype. Where the subtype is missing, the image is named after the
 * type.
 */
const kinds = [['cpu'], ['average_load'], ['storage'], ['network', 'network.port'], ['network', 'network.packet']]
/**
 * Only cpu has the extra hour, which makes 5 + 4 × 4 = 21 charts per server.
 */
const charts = (name: string) =>
  kinds.flatMap(([type, subtype]) =>
    ['day', 'week', 'month', 'year', ...(type === 'cpu' ? ['hour'] : [])].map((period) => ({
      type,
      subtype,
      period,
      image: `files/servers/${name}/${subtype ?? type}-${period}.svg`,
    })),
  )

/**
 * The curve depends on the title alone, so the same chart looks the same on every request.
 */
function draw(title: string) {
  const seed = [...title].reduce((sum, letter) => sum + letter.charCodeAt(0), 0)
  // The two waves add up to at most 54 either way, so y stays between 66 and 174, inside the frame
  // drawn from 40 to 200.
  const height = (step: number) => 120 + 40 * Math.sin(step / (3 + (seed % 5)) + seed) + 14 * Math.sin(step * 1.7)
  // 61 points, 10 apart, run from x = 20 to 620 and so meet both edges of the frame.
  const line = Array.from({ length: 61 }, (_, step) => `${20 + step * 10},${height(step).toFixed()}`).join(' ')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="220" viewBox="0 0 640 220">
    <rect width="640" height="220" fill="#fff"/><text x="20" y="26" font-family="sans-serif" font-size="14">${title}</text>
    <path d="M20 40H620V200H20ZM20 80H620M20 120H620M20 160H620" fill="none" stroke="#ddd"/>
    <polygon points="20,200 ${line} 620,200" fill="#0e7ce933"/><polyline points="${line}" fill="none" stroke="#0e7ce9"/>
  </svg>`
}

export default [
  ...implement(ServerServiceHttpClient, {
    getServers: (_, world) => ({ server: servers(world) }),
    getStatistic: ({ server_name }, world, call) => ({ chart: charts(findServer(world, server_name, call).name!) }),
    getInfo: ({ server_name }, world, call) => ({ server: findServer(world, server_name, call) }),
  }),
  ...implementPath('GET', '/files/servers/{server}/{chart}.svg', ({ chart }, _world, call) => {
    call.setHeader('content-type', 'image/svg+xml')
    // The title is put into the SVG text unescaped, so everything but ASCII letters, digits, "_",
    // "." and "-" is dropped first.
    return draw(String(chart).replace(/[^\w.-]/g, ''))
  }),
]
