/*
 * Runs the sidebar store against a fake back end and checks the order of pins, late reads, a
 * change of account and slow lists. Each test gets its data from `start` and may then replace
 * single answers to delay or silence them.
 */
import { expect, test, vi } from 'vitest'
import { useGlobalEvents } from '@/core/async/buses'
import { fakeBackend } from '@/session/fakeBackend'
import { sleep } from '@/uikit/utilities'
import { useCloudSidebarStore } from './sidebarStore'

// With an `on` that does nothing, no shell event reaches the store; the tests use the global bus
// instead.
vi.mock('@/shell/emitter', () => ({ useEmitter: () => ({ on() {} }) }))
vi.mock('@/shell/sections/sections', () => ({ sections: [] }))

const bucket = (id: string, display_rank?: string) => ({ id, type: 'S_3', slug: id, ui_pinned: true, display_rank })

/**
 * Covers three kinds: services, a project and categories. The project `p` shares the rank `a` with
 * the service `lower`, which belongs to it, and the category `unknown` is not in the catalogue.
 */
async function start() {
  const backend = await fakeBackend({
    '/v1/cloud': { service: [bucket('unranked'), bucket('upper', 'Z'), { ...bucket('lower', 'a'), project_id: 'p' }] },
    '/v1/cloud/projects/list': { page: { projects: [{ id: 'p', name: 'Shop', ui_pinned: true, display_rank: 'a' }] } },
    '/v1/cloud/ui/settings': { settings: { menu: { pinned_category: [{ id: 'cdn' }, { id: 'unknown' }] } } },
  })
  const store = useCloudSidebarStore()
  return { ...backend, store, ids: () => store.pinnedItems.map(({ id }) => id) }
}

test('items stand by rank, then by kind; a new pin goes behind them', async () => {
  const { store, ids } = await start()
  await store.pins.load()
  expect(store.rankForNewPin()).toBe('a')
  // `p` and `lower` are equal in rank, and projects come before products. `Z` stands before `a`,
  // by character code rather than by alphabet.
  expect(ids()).toEqual(['cdn', 'unranked', 'upper', 'p', 'lower'])
  expect(store.pinnedItems.at(-1)?.projectName).toBe('Shop')
})

test('a late read does not bring a removed item back', async () => {
  const { store, ids, answers } = await start()
  await store.pins.load()
  let answer!: (reply: unknown) => void
  answers['/v1/cloud'] = new Promise((resolve) => (answer = resolve))
  // The update starts a read that hangs on the held answer; the removal must make that read void
  // before it ends.
  useGlobalEvents().emit('cloud.service.update', { id: 'upper' })
  useGlobalEvents().emit('cloud.service.remove', { id: 'upper' })
  answer({ service: [bucket('upper', 'Z')] })
  await sleep(20)
  expect(ids()).not.toContain('upper')
})

test('what waits in line is not sent for the next account', async () => {
  const { store, answers, count } = await start()
  let answer!: (reply: unknown) => void
  answers['/v1/cloud/ui/category/cdn/pin'] = new Promise((resolve) => (answer = resolve))
  const changes = ['cdn', 's3'].map((id) => store.setPinned({ type: 'CATEGORY', id }, false))
  // The first change is now on its way, while the second still waits in the queue.
  await vi.waitFor(() => expect(count('/v1/cloud/ui/category/cdn/pin')).toBe(1))
  store.reset()
  answer({ menu: {} })
  expect((await Promise.allSettled(changes)).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(count('/v1/cloud/ui/category/s3/pin')).toBe(0)
})

test('a product whose list is silent holds back neither the other pins nor a new one', async () => {
  vi.useFakeTimers()
  const { store, ids, answers, count } = await start()
  answers['/v1/cloud'] = new Promise(() => {})
  // Sent before any list has loaded; its outcome doesn't matter here, only that the request goes
  // out.
  void store.setPinned({ type: 'CATEGORY', id: 's3' }, true).catch(() => {})
  const loading = store.pins.load()
  await vi.advanceTimersByTimeAsync(6000)
  await loading
  expect(ids()).toEqual(['cdn', 'p'])
  expect(store.pins.data.isPartial).toBe(true)
  expect(count('/v1/cloud/ui/category/s3/pin')).toBe(1)

  // Ten seconds would be too slow for the first load, but a reload waits for it.
  const slow = sleep(10_000).then(() => ({ service: [bucket('upper', 'Z')] }))
  answers['/v1/cloud'] = slow
  const reloading = store.pins.refresh()
  await vi.advanceTimersByTimeAsync(11_000)
  await reloading
  expect(ids()).toContain('upper')
  vi.useRealTimers()
})
