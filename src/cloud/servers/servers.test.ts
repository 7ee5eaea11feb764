import { beforeEach, expect, test } from 'vitest'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { useServerActionStore } from './actions/serverActionStore'
import { sshAddressesOf } from './addresses'
import { serversProduct } from './cloudProduct'
import { getSpecsInfo } from './configurations/configurations'
import { sizesInWords } from './configurations/sizes'
import { useVpsAvailability } from './useVpsAvailability'
import { useVpsConfigurationGroupType } from './configurations/useVpsConfigurationGroupType'

beforeEach(async () => void (await fakeBackend({})))

test.each<[Partial<VpsInfo> | undefined, string]>([
  [undefined, ''],
  [{ status: 'RUNNING' }, 'restart stop rescue ssh fileManage createImage settings networkDrive'],
  [{ status: 'RUNNING', software: { status: 'INSTALLING' } }, 'ssh fileManage createImage settings networkDrive'],
  [{ status: 'RUNNING', migrating: true }, 'ssh fileManage createImage'],
  [{ status: 'RUNNING', host_unavailable: true }, 'ssh createImage settings networkDrive'],
  [{ status: 'STOPPED' }, 'start rescue createImage settings networkDrive'],
  [{ status: 'STOPPED', archived: true }, 'start settings networkDrive'],
  [{ status: 'STOPPED', manage_enabled: false }, 'createImage'],
  [{ status: 'RESTARTING' }, 'restart ssh fileManage'],
  [{ status: 'CREATING' }, ''],
  [{}, 'ssh fileManage settings networkDrive'],
])('the server %j allows: %s', (server, expected) => {
  const flags = Object.entries(useVpsAvailability(server && { manage_enabled: true, ...server }))
  const allowed = flags.flatMap(([name, flag]) => (flag.value && /^(.+)IsAvailable$/.exec(name)?.[1]) || [])
  expect(allowed.join(' ')).toBe(expected)
})

test.each([
  [{ group: 'normal_cpu', configurable: true, available: false }, 'Произвольная'],
  [{ group: 'high_cpu', available: false }, 'Архивная'],
  [{ group: 'normal_cpu', available: true }, 'Фиксированная'],
  [{ group: 'high_cpu', custom: true }, 'High-Freq 5+ GHz'],
])('the configuration %j is called "%s"', (configuration, label) => {
  expect(useVpsConfigurationGroupType(configuration).vpsConfigurationGroupType.value).toBe(label)
})

test('a server without addresses and configuration is shown all the same', () => {
  expect(sshAddressesOf({ id: 'a', slug: 'a', display_name: 'a' })).toEqual([])
  expect([sizesInWords().cpu, getSpecsInfo()]).toEqual(['0 ядер', ''])
})

test('the console learns which server a live event is about, and of a refusal', async () => {
  const kind = serversProduct.kind!
  expect(kind.changeOf({ name: 'vps.remove', payload: { id: 'job', vps_id: 'a' } })).toEqual({
    id: 'a',
    change: 'remove',
  })
  expect(kind.changeOf({ name: 'vps.info.update', payload: { id: 7 } })).toEqual({ id: '7', change: 'update' })
  expect(kind.changeOf({ name: 'vps.create', payload: null })).toBeUndefined()
  await expect(kind.setPinned('a', false)).rejects.toThrow()
})

test('work that was over before its reply was lost counts as done where the record shows it', async () => {
  const old = { id: 'a', configuration: { cpu_count: 1 }, software: { id: 1 } } as VpsInfo
  const now = { ...old, status: 'RUNNING', configuration: { cpu_count: 2 }, software: { id: 2 } }
  const cut = () => {
    throw new TypeError('Failed to fetch')
  }
  const path = '/v1/vps/manage/server/a'
  const lost = ['configuration', 'reinstall', 'reset'].map((change) => [`${path}/${change}`, cut])
  const { answers } = await fakeBackend({ ...Object.fromEntries(lost), [path]: { vps: now } })
  const store = useServerActionStore()
  await expect(store.changeConfiguration(old, { cpu_count: 2 })).resolves.toEqual(now)
  await expect(store.changeConfiguration(old, { cpu_count: 4 })).rejects.toThrow()

  const reinstall = (id: number) => store.reinstall({ id: 'a', software: { id } }, old, false)
  await expect(reinstall(2)).resolves.toEqual(now)
  expect(store.isInDoubt('a', 'reinstall')).toBe(false)
  await expect(reinstall(1)).rejects.toThrow()
  expect(store.isInDoubt('a', 'reinstall')).toBe(true)

  const under = (status: VpsInfo['status']) => (answers[path] = { vps: { ...old, status } }).vps
  const reconfiguring = under('RECONFIGURING')
  await expect(store.changeConfiguration(old, { cpu_count: 4 })).resolves.toEqual(reconfiguring)
  const restarting = under('RESTARTING')
  await expect(store.restart(old, true)).resolves.toEqual(restarting)
  await expect(store.restart(restarting, true)).rejects.toThrow('мог быть принят') // it read so before
})
