import { randomUUID } from 'node:crypto'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { customer } from '../account/customer'
import { day } from '../server/dates'
import { implement } from '../server/implement'
import { worldState } from '../server/world'

const server = (display_name: string, daysAgo: number, software: string): VpsInfo => ({
  id: randomUUID(),
  slug: display_name.toLowerCase().replace(' ', '-'),
  display_name,
  date_create: `${day(-daysAgo)}T10:00:00+03:00`,
  software: { name: software },
})

const servers = worldState((world) =>
  customer(world).hasCreatedServer ? [server('Crimson Heron', 210, 'ubuntu'), server('shop-api', 14, 'docker')] : [],
)

export default implement(ManageServiceHttpClient, { getList: (_, world) => ({ vps: servers(world) }) })
