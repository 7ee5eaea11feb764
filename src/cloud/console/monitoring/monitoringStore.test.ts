import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCloudMonitoringStore } from './monitoringStore'

const history = '/v1/vps/alert/history'

test('active alerts: no other filter is sent, and neither a late reply nor a failure replaces the newest', async () => {
  let answerLate = (_: object) => {}
  const late = new Promise<object>((resolve) => (answerLate = resolve))
  const replies = [late, { alert_history: [{ vps_uuid: 'new' }], count: 1 }, new Response('', { status: 400 })]
  const backend = await fakeBackend({ [history]: () => replies.shift() })
  const store = useCloudMonitoringStore()

  const first = store.loadAlertHistory(true, { page: 1, scope: [{ by_metric: { metric: ['CPU'] } }] })
  await vi.waitFor(() => expect(backend.requests).toHaveLength(1))
  await store.loadAlertHistory()
  answerLate({ alert_history: [{ vps_uuid: 'old' }], count: 7 })
  await first
  expect(await store.loadAlertHistory()).toEqual([])

  expect(backend.requests[0].body).toEqual({ page: 1, scope: [{ only_active: {} }] })
  expect([store.activeAlertHistory, store.activeAlertHistoryCount]).toEqual([[{ vps_uuid: 'new' }], 1])
})
