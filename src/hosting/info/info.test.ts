import { expect, it } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { getMemoryModuleCount, getMemoryTotalBytes, getMemoryType, getStatisticTypes } from './dedicated/serverData'
import { useInfoStore } from './infoStore'
import { loadColor } from './load/loadFigures'

it('derives the figures of the server, and has them without one too', async () => {
  const server = { server_name: 'abc', uptime: { total: 86_401 }, meminfo: { MemFree: 1 } }
  await fakeBackend({ 'info.get_server_info': server })
  const store = useInfoStore()
  const figures = () => [store.serverFullName, store.uptimeDays, store.memoryFreeMegabytes]

  await store.loadOverview()
  expect(figures()).toEqual(['abc.zorun.example', 2, 501])
  expect([store.sites, store.averageLoad, store.cpChart]).toEqual([[], [], undefined])
  store.reset()
  expect(figures()).toEqual(['', 0, 500])
})

it('drops the figures of a customer who has left meanwhile', async () => {
  await fakeBackend({ 'info.get_site_list': [{ id: 1, name: 'shop' }] })
  const store = useInfoStore()
  const loading = store.loadOverview()
  store.reset()
  await expect(loading).rejects.toThrow()
  expect(store.sites).toEqual([])
})

it.each([
  [90, 120, 'text-success'],
  [90.1, 120, 'text-warning'],
  [144, 120, 'text-warning'],
  [144.1, 120, 'text-error'],
  [5, 0, 'text-success'],
])('colours %d CP of %d', (cp, limit, color) => expect(loadColor(cp, limit)).toBe(color))

it('reads the memory of a dedicated server', () => {
  const server = {
    memory: ['[empty]', 'DDR4', undefined].map((type) => ({ type })),
    hardware: { memory_total: '16384' },
  }
  expect([getMemoryType(server), getMemoryModuleCount(server), getMemoryTotalBytes(server)]).toEqual([
    'DDR4',
    2,
    2 ** 34,
  ])
  expect(getMemoryTotalBytes({ hardware: { memory_total: 'many' } })).toBe(0)
})

it('names each metric that has a usable picture once', () => {
  const charts = ['cpu day', 'storage hour', ' day', 'network year', 'cpu week'].map((text) => text.split(' '))
  expect(getStatisticTypes(charts.map(([type, period]) => ({ type, period })))).toEqual(['cpu', 'network'])
})
