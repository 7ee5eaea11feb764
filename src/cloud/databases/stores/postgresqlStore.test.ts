import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { showNotification } from '@/uikit/feedback/notifications'
import { useCloudPostgresqlStore } from './postgresqlStore'

vi.mock('@/uikit/feedback/notifications', { spy: true })

test('an address that another device has dropped while it was added is told, one that stays is not', async () => {
  let subnet_address = ['198.51.100.1']
  await fakeBackend({
    '/v1/cloud/postgresql/s/remote-access': (body: { subnet_address: string[] } | '') => {
      if (body) ({ subnet_address } = body)
      return { state: { subnet_address } }
    },
  })
  const store = useCloudPostgresqlStore()
  await store.subnets.load('s')
  vi.useFakeTimers()

  await store.allowSubnet('203.0.113.1')
  subnet_address = [...subnet_address, '203.0.113.2']
  await vi.advanceTimersByTimeAsync(10_000)
  expect(showNotification).not.toHaveBeenCalled()

  await store.removeSubnet('198.51.100.1')
  subnet_address = ['198.51.100.1', '203.0.113.2']
  await store.allowSubnet('203.0.113.3')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(vi.mocked(showNotification).mock.calls).toEqual([
    [{ type: 'error', message: expect.stringMatching(/не сохранилось: 198\.51\.100\.1$/) as string }],
  ])
  expect(store.subnets.data).toEqual(['198.51.100.1', '203.0.113.2', '203.0.113.3'])
})
