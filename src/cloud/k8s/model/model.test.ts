import { expect, test } from 'vitest'
import type { DayOfWeek, MaintenanceWindowData } from '@/service-definitions/k8s.v1'
import { getClusterKubeconfigName } from './cluster'
import { K8S_DEFAULT_LIMITS } from './constants'
import { hasStatsWarning } from './load'
import { getMaintenanceWindow, getMaintenanceWindowLabel } from './maintenance'
import { clusterNetwork } from './network'
import { groupPath } from './paths'

const custom = (
  day_of_week: DayOfWeek[],
  update_from: string,
  update_to: string,
  update_timezone?: string,
): MaintenanceWindowData => ({
  custom_time: { day_of_week, maintenance_time: { update_from, update_to, update_timezone } },
})

test.each([
  [[], { any_time: {} }, 'в любое время'],
  [[{ any_time: {} }, custom(['MONDAY'], '01:00', '05:00')], { any_time: {} }, 'в любое время'],
  [
    [custom(['SUNDAY', 'MONDAY', 'ANY'], '22:30:00', '23:00')],
    custom(['MONDAY', 'SUNDAY'], '22:30', '02:30', '+03:00'),
    'каждый день · с 22:30 по 23:00 · UTC+03:00',
  ],
  [
    [custom(['FRIDAY', 'TUESDAY'], '3:00', '7:00', '-05:00')],
    custom(['TUESDAY', 'FRIDAY'], '03:00', '07:00', '-05:00'),
    'Вт, Пт · с 03:00 по 07:00 · UTC-05:00',
  ],
  [
    [custom([], '01:00', '05:00', '+05:00')],
    custom(['ANY'], '01:00', '05:00', '+05:00'),
    'каждый день · с 01:00 по 05:00 · UTC+05:00',
  ],
])('maintenance window %#: what is sent and what is shown', (windows, sent, label) => {
  expect(getMaintenanceWindow(windows)).toEqual([sent])
  expect(getMaintenanceWindowLabel(windows)).toBe(label)
})

test.each([
  ['10.244.0.0/16', 50, 12],
  ['10.244.0.0/22', 4, 12],
  ['10.244.0.0', 0, 0],
])('the network %s admits %i nodes', (cidr, nodes, services) => {
  const network = clusterNetwork({ cidr, service_cluster_ip: '10.96.0.0/12', subnet_mask_node: 24 }, K8S_DEFAULT_LIMITS)
  expect([network.extremum.npc[1], network.services]).toEqual([nodes, services])
})

test.each([
  [359, 89, false],
  [360, 10, true],
  [10, 90, true],
])('four cores at %i and memory at %i percent: warning %s', (cpu, memory, warns) => {
  expect(
    hasStatsWarning(
      [
        [{ x: 0, y: cpu }],
        [
          { x: 0, y: memory },
          { x: 1, y: null },
        ],
      ],
      400,
    ),
  ).toBe(warns)
})

test('names that get into a command or an address', () => {
  expect(getClusterKubeconfigName({ slug: 'Shop-1; rm $(x)' })).toBe('kubeconfig-shop-1rmx.yaml')
  expect(getClusterKubeconfigName({ slug: 'кластер' })).toBeUndefined()
  const pathOf = (display_name: string) => groupPath({ slug: 'a' }, { id: '1', group_configuration: { display_name } })
  expect(['create', 'created', 'a/b'].map((name) => pathOf(name).split('/groups/')[1])).toEqual([
    '%63reate',
    'created',
    'a%2Fb',
  ])
})
