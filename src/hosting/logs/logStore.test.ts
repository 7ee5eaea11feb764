import { afterEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { logPathOf } from './logModel'
import { useLogStore } from './logStore'

const list = '/v1/site-protected/ftp-log'
afterEach(() => vi.useRealTimers())

test('the paths of logs', () => {
  expect(logPathOf({ sitename: 'site1', fqdn: '*.shop.test' }, 'access')).toBe(
    '~/site1/__wildcard__.shop.test.access.log',
  )
  expect(logPathOf({ sitename: '', fqdn: 'shop.test' }, 'error')).toBe('~/shop.test.error.log')
})

test.each(['ready', 'left'])('the list is read again while a log is being made, until: %s', async (end) => {
  const backend = await fakeBackend({ [list]: { ftp_log: [{ id: '17' }] } })
  const store = useLogStore()
  vi.useFakeTimers({ shouldAdvanceTime: true })
  await store.logs.load()
  await vi.advanceTimersByTimeAsync(5000)
  await vi.waitFor(() => expect([backend.count(list), store.logs.isFetching]).toEqual([2, false]))

  backend.answers[list] = { ftp_log: [{ id: '17', ready: true }] }
  if (end === 'left') store.reset()
  else await store.logs.load()
  const asked = backend.count(list)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(backend.count(list)).toBe(asked)
})

test('a log that is gone already counts as deleted', async () => {
  const backend = await fakeBackend({
    [list]: { ftp_log: [{ id: 17, ready: true }] },
    [`${list}/17`]: new Response('{}', { status: 404 }),
  })
  const store = useLogStore()
  await store.logs.load()
  backend.answers[list] = {}
  await store.deleteLog(17)
  expect(store.logs.data).toEqual([])
})
