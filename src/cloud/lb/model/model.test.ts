import { expect, test } from 'vitest'
import { editOf } from '@/core/changes/edits'
import type { Balancer, Target, TargetGroup } from '@/service-definitions/lb.v1'
import { sortBalancers } from '../list/balancerOrder'
import { backFromBalancer } from '../page/backTarget'
import { createTargetGroupDraft, keyOfTarget, withEdits } from './groups'
import { validateName, validatePrivateAddress } from './rules'

test.each([
  [[], 80],
  [[80, 443], 444],
  [[65_535], 65_535],
  [[0, 70_000, 1.5, undefined], 80],
])('beside groups on %j a new one listens on %d', (ports, port) => {
  expect(createTargetGroupDraft(ports.map((listen_port) => ({ listen_port }))).listen_port).toBe(port)
})

test('an edit keeps what was changed elsewhere meanwhile', () => {
  const at = (...numbers: number[]) => numbers.map((last): Target => ({ type: 'EXTERNAL_IP', ip: `192.0.2.${last}` }))
  const health_check = { enabled: true, timeout_sec: 5 }
  const opened: TargetGroup = {
    id: 'g',
    name: 'web',
    listen_port: 80,
    health_check,
    target: at(1, 2, 3),
    proxy_protocol_v2: true,
  }
  const newest = { ...opened, name: 'site', health_check: { enabled: false, timeout_sec: 5 }, target: at(1, 2, 4, 5) }
  const edited = { ...opened, listen_port: 81, health_check: { enabled: true, timeout_sec: 3 }, target: at(1, 3, 5, 6) }
  const both = { listen_port: 81, health_check: { enabled: false, timeout_sec: 3 } }
  expect(withEdits(newest, editOf(opened, edited, keyOfTarget))).toEqual({
    id: 'g',
    name: 'site',
    ...both,
    target: at(1, 4, 5, 6),
  })
})

test.each([
  ['Веб-сервер 1', true],
  ['  ', 'Обязательное поле, укажите название.'],
  ['123', 'Используйте буквы, цифры, пробел, "-" и "_".'],
  ['web!', 'Используйте буквы, цифры, пробел, "-" и "_".'],
  [' api ', 'Группа с таким названием уже есть.'],
])('the name "%s"', (name, verdict) => expect(validateName(name, [{ name: 'api' }])).toBe(verdict))

test.each([
  ['192.168.0.7', '192.168.0.0', 24, true],
  ['10.0.0.5', '192.168.0.0', 24, 'Укажите IP из подсети 192.168.0.0/24 в формате 192.168.0.1'],
  ['10.0.0.5', '10.0.0.128', 25, 'Укажите IP из подсети 10.0.0.128/25 в формате 10.0.0.128'],
  ['10.0.0.5', undefined, 24, 'Укажите корректный IP-адрес'],
])('%s in %s/%d', (ip, subnet, mask, verdict) => expect(validatePrivateAddress(ip, { subnet, mask })).toBe(verdict))

test.each([
  ['resources', 'asc', 'cba'],
  ['kubernetes', 'asc', 'bac'],
  ['kubernetes', 'desc', 'acb'],
  ['name', 'desc', 'cba'],
] as const)('balancers by %s, %s', (key, order, names) => {
  const balancers: Balancer[] = [
    { id: 'c', name: 'c', resources_total: 3, resources_healthy: 3 },
    { id: 'a', name: 'a' },
    { id: 'b', name: 'b', resources_total: 4, resources_healthy: 1, source: 'KUBERNETES' },
  ]
  expect(sortBalancers(balancers, { key, order }).map(({ id }) => id)).toEqual([...names])
})

test.each([
  ['PANEL', '', false],
  ['PANEL', '/cloud/projects/7', true],
  ['PANEL', '/cloud/lb/list/7/stats', '/cloud/lb/list'],
  ['KUBERNETES', '', '/cloud/lb/list'],
  ['KUBERNETES', '/cloud/projects/7', '/cloud/lb/list'],
  ['KUBERNETES', '/cloud/k8s/list/production/balancers', true],
] as const)('the way back from a %s balancer opened from "%s"', (source, previous, back) => {
  expect(backFromBalancer({ id: '1', source }, previous)).toBe(back)
})
