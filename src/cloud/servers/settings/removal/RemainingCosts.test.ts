import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { fakeBackend } from '@/session/fakeBackend'
import RemainingCosts from './RemainingCosts.vue'

const addresses = { additional_ip_address: ['198.51.100.1', '198.51.100.2', '2001:db8::/64'] }
const licence = (display_name: string, billing: object) => ({ id: 1, display_name, billing })
const software = {
  license: [
    licence('Panel', { daily: { price_day: 10, price_month: 300 } }),
    licence('Calls', { monthly: { price_month: 1500 } }),
    licence('Gift', {}),
  ],
}
const drive = { id: 'd', display_name: 'logs', price_day: 8 }
const snapshots = [
  { id: '1', vps_id: '7', description: 'old', price_day: 3 },
  { id: '2', vps_id: '7', description: 'gone', status: 'DELETED', price_day: 3 },
  { id: '3', vps_id: '8', description: 'another', price_day: 3 },
]
const removed = { keepsAddresses: false }
const kept = { keepsAddresses: true }
const off = { keepsAddresses: true, archive: { day: 3 } }

test.each<[string, Partial<VpsInfo>, object, { service?: object[]; snapshot?: object[] }, string[]]>([
  ['removed with nothing beside it', { ...addresses, software }, removed, {}, []],
  [
    'removed, its addresses kept',
    { ...addresses, software },
    kept,
    { service: [drive], snapshot: snapshots },
    [
      'Сетевой диск logs: 8 ₽ в день',
      'Снапшот old: 3 ₽ в день',
      'Публичный IPv4 198.51.100.1, 198.51.100.2: 10 ₽ в день',
    ],
  ],
  ['switched off with nothing beside it', {}, off, {}, []],
  [
    'switched off',
    { ...addresses, software },
    off,
    { service: [drive] },
    [
      'Panel: 10 ₽ в день',
      'Calls: 1 500 ₽ в месяц',
      'Сетевой диск logs: 8 ₽ в день',
      'Публичный IPv4 198.51.100.1, 198.51.100.2: 10 ₽ в день',
      'Всего вместе с архивом: 31 ₽ в день + 1 500 ₽ в месяц',
    ],
  ],
  [
    'switched off, the price of the archive unknown',
    { software },
    { ...off, archive: { day: undefined } },
    {},
    ['Panel: 10 ₽ в день', 'Calls: 1 500 ₽ в месяц', 'Всего вместе с архивом: Цена неизвестна + 1 500 ₽ в месяц'],
  ],
])('what a server goes on costing: %s', async (_, facts, props, { service = [], snapshot = [] }, expected) => {
  await fakeBackend({
    '/v1/cloud': { service },
    '/v1/vps/snapshot': { snapshot },
    '/v1/vps-protected/network/pricing': { pricing: { ru1: { price_ipv4_per_day: 5 } } },
  })
  const vps = { id: '7', slug: 'web', display_name: 'web', region: 'ru1', ...facts }
  const list = mount(RemainingCosts, { props: { vps, keepsAddresses: true, ...props } })
  await vi.waitFor(() => expect(list.find('[role=status]').exists()).toBe(false))
  await flushPromises()
  const rows = list.findAll('dl > div').map((row) => `${row.get('dt').text()}: ${row.get('dd').text()}`)
  expect(rows.map((row) => row.replace(/\s/g, ' '))).toEqual(expected)
})
