import { expect, test } from 'vitest'
import type { NonPlanOption } from '@/service-definitions/services.legacy'
import { buildServiceGroups, type Owners } from './serviceGroups'

const owners: Owners = {
  servers: [{ id: 's1', slug: 'web', display_name: 'Web' }],
  snapshots: [{ id: '7', vps_id: 's1', description: 'Before', status: 'DONE', date_create: '' }],
  images: [],
  cloudServices: [],
  backups: [{ id: 3, comment: 'Release' }],
}
const build = (...options: NonPlanOption[]) => buildServiceGroups(options, owners, [])
const server = (total_hourly_rate?: number) => ({
  type: 'vps',
  total_rate: 1,
  is_hourly: !!total_hourly_rate,
  total_hourly_rate,
})

test.each<[NonPlanOption, string | undefined, string?, string?]>([
  [{ type: 'vps', owner: { id: 's1' } }, 'additional VPS', 'Web', '/cloud/servers/web'],
  [{ type: 'vps', owner: { id: 'gone' } }, 'additional VPS', 'own', ''],
  [{ type: 'vps_snapshot', owner: { id: '7' } }, 'additional Снапшоты VPS', 'Before', '/cloud/backup/snapshots/7'],
  [{ type: 'backup_on_demand', owner: { id: '3' } }, 'additional Резервные копии', 'Release', '/backup/manual'],
  [{ owner: { type: 'ip', id: '192.0.2.1' } }, 'prepaid Выделенные IP-адреса', 'own', '/sites/ip/192021'],
  [{ owner: { type: 'vps-ip' } }, 'prepaid Выделенные IP-адреса для VPS', 'own', '/cloud/network'],
  [{ owner: { type: 'vps-ip' }, is_daily: true }, 'additional Выделенные IP-адреса для VPS', 'own', '/cloud/network'],
  [{ type: 'cloud_service', owner: { type: 'cloud-mysql' }, total_rate: 0 }, 'prepaid Облачные базы данных', 'own', ''],
  [{ type: 'totp_auth' }, 'additional Сервисы аутентификации', 'own', '/settings/security'],
  [{ type: 'microservice_redis', owner: { type: 'redis' } }, 'additional Микросервисы', 'own', '/cloudservices/redis'],
  [{ type: 'software_license', owner: { id: 'gone' } }, undefined],
  [{ owner: { type: 'rank-tracker' } }, undefined],
])('%j stands in %s', (option, place, name?, link?) => {
  const found = Object.entries(build({ name: 'own', total_rate: 2, ...option })).flatMap(([list, groups]) =>
    groups.map(({ title, optionList: [item] }) => [`${list} ${title}`, item!.name, item!.link]),
  )
  expect(found).toEqual(place ? [[place, name, link]] : [])
})

test.each([
  [[0.011, 0.011], 0.04],
  [[0.07], 0.07],
  [[0.5, undefined, 0.5], undefined],
])('hourly rates %j total %s', (rates, total) => {
  expect(build(...rates.map(server)).additional[0]).toMatchObject({ cost: rates.length, hourlyCost: total })
})

test('a licence that is paid in advance is listed and adds nothing; while the servers are unknown it counts all the same', () => {
  const licence = (period: number) => ({ type: 'software_license', owner: { id: 's1' }, total_rate: 9, period })
  const expected = [{ cost: 9, optionList: { length: 2 } }]
  expect(build(licence(0), licence(1)).additional).toMatchObject(expected)
  const unknown = { ...owners, servers: undefined }
  expect(buildServiceGroups([licence(0), licence(1)], unknown, []).additional).toMatchObject(expected)
})

test('the groups of products follow the others, in their own order', () => {
  const group = (title: string) => ({ title, cost: 1, optionList: [{ name: '', totalRate: 1, link: '', icon2x: '' }] })
  const { additional } = buildServiceGroups([server()], owners, ['New', 'Сетевые диски', 'CDN-ресурсы'].map(group))
  expect(additional.map(({ title }) => title)).toEqual(['VPS', 'CDN-ресурсы', 'Сетевые диски', 'New'])
})
