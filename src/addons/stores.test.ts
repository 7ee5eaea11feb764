import { beforeEach, expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useImunifyStore } from './imunify/antivirus/imunifyStore'
import { useScannerStore } from './imunify/scanner/scannerStore'
import { planCards } from './instance/planCards'
import { useMemcachedStore } from './keyvalue/keyValueStores'
import { useRedisStore } from './keyvalue/redisStore'
import { useSphinxStore } from './sphinx/sphinxStore'

const base = '/v1/microservice-protected'
let backend: Awaited<ReturnType<typeof fakeBackend>>
beforeEach(async () => void (backend = await fakeBackend({})))
const sentTo = (path: string) =>
  backend.requests.filter(({ name, body }) => name === base + path && body).map(({ body }) => body)

test.each([
  [{ memory_limit: 300 }, false, ['300 2 current', '1000 4', '5000 14']],
  [
    { memory_limit: '300', option_rate: '1.5', option_is_archived: true },
    false,
    ['300 1.5 current', '300 2', '1000 4', '5000 14'],
  ],
  [undefined, true, ['5000 0']],
])('the plans of %j', async (sphinx, isDedicated, expected) => {
  backend.answers[`${base}/sphinx`] = { available: true, sphinx }
  const store = useSphinxStore()
  await store.loadInfo()
  const cards = planCards(store, isDedicated)
  expect(cards.map(({ name, cost, isCurrent }) => `${name} ${cost}${isCurrent ? ' current' : ''}`)).toEqual(expected)
})

test('an instance that was disabled counts as changing until its record is gone', async () => {
  const memcached = { status: 'STOPPED', need_delete: true }
  backend.answers[`${base}/memcached`] = { memcached, success: { memcached } }
  const store = useMemcachedStore()
  await store.loadInfo()
  await store.disable()
  expect(store.isChanging).toBe(true)
  backend.answers[`${base}/memcached`] = {}
  await store.info.load()
  expect([store.isChanging, store.isCreated]).toEqual([false, false])
})

test('a plan that was chosen elsewhere meanwhile is not bought again', async () => {
  backend.answers[`${base}/memcached`] = { memcached: { rate: 'start' } }
  const store = useMemcachedStore()
  await store.loadInfo()
  backend.answers[`${base}/memcached`] = { memcached: { rate: 'medium' } }
  await store.changePlan('medium', await store.readInstance())
  expect([store.planName, sentTo('/memcached/rate')]).toEqual(['medium', []])
})

test('a refused switch of sessions leaves the notice alone', async () => {
  backend.answers['/v1/site-protected/domain/redis-session/status'] = { error: { code: 'MONEY_NOT_ENOUGH' } }
  await expect(useRedisStore().toggleGlobalSession()).rejects.toMatchObject({ code: 'MONEY_NOT_ENOUGH' })
  expect(backend.requests.filter(({ name }) => name.includes('phpSessBlock'))).toEqual([])
})

test('changes of the allowed list go into the newest one, in turn', async () => {
  let kept = ['198.0.0.0/8']
  backend.answers[`${base}/sphinx/allowed`] = (body?: { allowed_ip: string[] }) => {
    if (body) kept = body.allowed_ip
    return { allowed_ip: kept, success: {} }
  }
  const store = useSphinxStore()
  await store.loadAllowedIpList()
  kept = [...kept, '8.8.8.8/32']
  await Promise.all([store.addAllowedIp('1.1.1.1/32'), store.removeAllowedIp('198.0.0.0/8')])
  await expect(store.addAllowedIp('8.8.0.0/16')).rejects.toMatchObject({ field: 'address' })
  expect(kept).toEqual(['8.8.8.8/32', '1.1.1.1/32'])
})

test('new times leave each index switched as the back end has it; of an index that it does not name nothing is sent', async () => {
  const index = (name: string, enabled: boolean) => ({ name, schedule: { enabled, minute: '1', hour: '2' } })
  backend.answers[`${base}/sphinx/indexes`] = { index: [index('a', true), index('b', true)] }
  const store = useSphinxStore()
  await store.loadIndexList()
  backend.answers[`${base}/sphinx/indexes`] = { index: [index('a', false), index('b', true)] }
  await store.updateSchedule(['a', 'b'], { minute: '5' })
  expect(sentTo('/sphinx/schedule')).toMatchObject([
    { item: [false, true].map((enabled) => ({ schedule: { enabled, minute: '5', hour: '2' } })) },
  ])
  backend.answers[`${base}/sphinx/schedule`] = { error: { code: 'CONTAINER_BUSY' } }
  await expect(store.updateSchedule(['a'], { enabled: true })).rejects.toThrow()
  backend.answers[`${base}/sphinx/indexes`] = {}
  await expect(store.updateSchedule(['a'], { enabled: true })).rejects.toThrow()
  expect(sentTo('/sphinx/schedule')).toHaveLength(2)
})

test('a reply with an error is a failure', async () => {
  for (const path of ['indexing', 'indexes', 'searchd/status', 'searchd/auto-start', 'ports/status', 'query'])
    backend.answers[`${base}/sphinx/${path}`] = { error: { code: 'CONTAINER_BUSY' } }
  const store = useSphinxStore()
  const outcomes = await Promise.allSettled([
    store.startIndexing(['a']),
    store.deleteIndexes(['a']),
    store.updateSearchdStatus(true),
    store.updateSearchdAutoStart(true),
    store.openPorts(),
    store.executeQuery('SELECT 1'),
  ])
  expect(outcomes.filter(({ status }) => status === 'fulfilled')).toEqual([])
  expect(store.searchdRunning).toBe(false)
})

test('what was begun unseen is told as begun; a restart may be over already', async () => {
  const cut = (change?: () => unknown) => () => {
    change?.()
    throw new TypeError('connection lost')
  }
  const begin = () => (backend.answers[`${base}/sphinx/indexes`] = { index: [{ name: 'a', status: 'INDEXING' }] })
  backend.answers[`${base}/sphinx/indexing`] = cut(begin)
  backend.answers[`${base}/sphinx/restart`] = cut()
  const store = useSphinxStore()
  await store.startIndexing(['a'])
  await expect(store.startIndexing(['b'])).rejects.toThrow('мог быть принят')
  await expect(store.restart()).rejects.toThrow('мог перезагрузиться')
  backend.answers[`${base}/sphinx/restart`] = {}
  await expect(store.restart()).rejects.toThrow('мог перезагрузиться')
})

test('healing counts and marks the failed files', async () => {
  const malware = [{ malware_id: 1 }, { malware_id: 2, is_healed: true }]
  const failed = { malware_id: 1, error: { error_code: 'PERMISSION_DENIED', message: 'no' } }
  backend.answers['/v1/antivirus/infected-sites'] = { infected_site: [{ report_id: 7, malware }] }
  backend.answers['/v1/antivirus/heal'] = {
    result: [{ report_id: 7, result: [failed, { malware_id: 2, error: { error_code: '' } }] }],
  }
  const store = useImunifyStore()
  await store.getInfectedSites()
  expect(await store.healMalware([{ report_id: 7, malware_id: [1, 2] }])).toBe(1)
  expect(store.infectedSites[0]?.malware).toMatchObject([
    { has_error: true, error_message: 'no' },
    { has_error: false },
  ])
})

test('the newest scan of a site is shown, in whichever order they come', async () => {
  backend.answers[`${base}/imunify/sites`] = { site: [{ id: 1, last_scan: { id: 5, site_id: 1 } }] }
  const store = useScannerStore()
  await store.sites.load()
  store.showScans([
    { id: 7, site_id: 1 },
    { id: 6, site_id: 1 },
  ])
  expect(store.sites.data[0]!.last_scan!.id).toBe(7)
})
