import { expect, test } from 'vitest'
import type { Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { planTransfer } from '../create/promotion'
import { configurationsFor, getBestChoiceConfigurationIds, isUpgradeOf, typeOptionsOf } from './configurations'
import { validateWholeNumber } from './params'
import {
  databaseManageIsAvailable,
  databaseSettingsIsAvailable,
  getDatabaseServiceDiskUsed,
  getDatabaseServiceHost,
  isMysqlService,
} from './service'

const service = (facts: Partial<Service>): Service => ({
  id: 's',
  slug: 's',
  display_name: 's',
  type: 'MYSQL8',
  ...facts,
})
const offer = (id: string, price_day: number, disk_size = 0, facts = {}): ServiceConfiguration => ({
  id,
  type: 'MYSQL8',
  region: 'ru1',
  price_day,
  mysql8: { disk_size: String(disk_size), version: '8.0', display_version: '8.0' },
  ...facts,
})

test('the newest engine part counts, and an empty one still tells the engine', () => {
  const both = service({ mysql8: { host: 'old' }, mysql84: { host: 'new', disk_used: String(1.5 * 2 ** 20) } })
  expect([getDatabaseServiceHost(both), getDatabaseServiceDiskUsed(both)]).toEqual(['new', 2])
  const empty = service({ type: 'MYSQL8' })
  expect([isMysqlService(empty), getDatabaseServiceHost(empty), getDatabaseServiceDiskUsed(empty)]).toEqual([
    true,
    '',
    0,
  ])
})

test.each<[Partial<Service>, boolean, boolean]>([
  [{ status: 'RUNNING', manage_enabled: true }, true, true],
  [{ status: 'STOPPED', manage_enabled: true }, false, true],
  [{ status: 'RUNNING', manage_enabled: true, restoring: true }, false, false],
  [{ status: 'RUNNING' }, false, false],
])('%o: management %s, settings %s', (facts, manage, settings) => {
  expect([databaseManageIsAvailable(service(facts)), databaseSettingsIsAvailable(service(facts))]).toEqual([
    manage,
    settings,
  ])
})

test('the second cheapest of a version is recommended, a lone one is not', () => {
  const lone = offer('lone', 1, 0, { mysql8: undefined, mysql5: {} })
  expect([...getBestChoiceConfigurationIds([offer('c', 30), offer('a', 10), offer('b', 10), lone])]).toEqual(['b'])
})

test('a service moves only to a larger disk of its own version and region', () => {
  const mine = service({ region: 'ru1', configuration_id: 'own', mysql8: { configuration: { disk_size: 20 } } })
  const others = [offer('abroad', 5, 90, { region: 'kz1' }), offer('newer', 5, 90, { mysql84: {} })]
  const offered = configurationsFor(mine, [
    offer('large', 9, 100),
    offer('own', 2, 30),
    offer('same', 3, 20),
    ...others,
  ])
  expect(offered.map((one) => [one.id, isUpgradeOf(mine, one)])).toEqual([
    ['own', false],
    ['same', false],
    ['large', true],
  ])
})

test('each version is offered once, the highest first', () => {
  const newer = offer('n', 1, 0, { mysql84: { version: '8.4', display_version: '8.4' } })
  expect(typeOptionsOf('mysql', [offer('a', 1), newer, offer('b', 2)]).map(({ label }) => label)).toEqual([
    'MySQL 8.4',
    'MySQL 8.0',
  ])
})

test.each([
  [' 1 000 ', true],
  ['-1', true],
  ['18446744073709551615', true],
  ['1,,5', 'Допускаются только целые числа'],
  ['+1', 'Допускаются только целые числа'],
  [' ', 'Поле обязательно для заполнения'],
])('%j as a whole number', (typed, verdict) => expect(validateWholeNumber(typed)).toBe(verdict))

test('the promotion moves databases from the end of the list for as long as they fit', () => {
  const databases = [3000, 2000, 6000].map((megabytes) => ({
    name: `db${megabytes}`,
    size: String(megabytes * 2 ** 20),
  }))
  expect(planTransfer(databases, 10_000)).toEqual({ names: ['db6000', 'db2000'], neededDisk: 8000 })
  expect(planTransfer(databases, 5_000)).toEqual({ names: [], neededDisk: 0 })
})
