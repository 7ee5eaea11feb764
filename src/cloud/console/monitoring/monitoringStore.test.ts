import { expect, test, vi } from 'vitest'
import { editOf } from '@/core/changes/edits'
import type { Alert, Metric } from '@/service-definitions/vpsAlert.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { draftOf, useCloudMonitoringStore } from './monitoringStore'
import { keyOfRule } from './rules'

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

test('a saved rule set keeps the rules and services that were added elsewhere, also those that the form has not loaded', async () => {
  const rule = (threshold: number): Alert => {
    const parts = { metric: 'CPU', comparator: 'GREATER', duration: 'MIN_5' } as const
    return { name: `CPU-GREATER-${threshold}-MIN_5`, threshold, ...parts }
  }
  const asTyped = { ...rule(80), name: 'CPU-GREATER-80.0-MIN_5' }
  const stored = { id: 'p', name: 'web', alert: [asTyped], vps_uuid: ['one', 'two'] }
  const backend = await fakeBackend({
    '/v1/vps/alert/policy': () => ({ policy: [stored] }),
    '/v1/vps/alert/policy/p': {},
  })
  const opened = { ...draftOf(stored), alert: [rule(80)], vps_uuid: ['one'] }
  stored.alert = [asTyped, rule(95)]
  const edited = { ...opened, name: 'shop', alert: [] }
  await useCloudMonitoringStore().updatePolicy('p', editOf(opened, edited, keyOfRule))
  expect(backend.requests.find(({ name }) => name.endsWith('/p'))!.body).toMatchObject({
    name: 'shop',
    alert: [rule(95)],
    vps_uuid: ['one', 'two'],
  })
})

test('a colleague’s new rule set of the same name is not taken for one’s own, whose request has failed', async () => {
  const rule = (metric: Metric): Alert => ({
    ...{ name: `${metric}-GREATER-80-MIN_5`, metric, threshold: 80 },
    ...{ comparator: 'GREATER', duration: 'MIN_5' },
  })
  const draft = { name: 'Новый набор', alert: [rule('CPU'), rule('LA_1')], vps_uuid: ['one', 'two'] }
  const createWhileAppears = async (made: object) => {
    localStorage.clear()
    const policy: object[] = []
    await fakeBackend({
      '/v1/vps/alert/policy'(body: unknown) {
        if (!body) return { policy }
        policy.push({ ...draft, id: 'new', ...made })
        throw new Error('cut')
      },
    })
    return useCloudMonitoringStore().createPolicy(draft)
  }
  expect(await createWhileAppears({ alert: draft.alert.toReversed() })).toMatchObject({ id: 'new' })
  for (const other of [{ alert: [rule('CPU')] }, { vps_uuid: ['one'] }])
    await expect(createWhileAppears(other)).rejects.toThrow('мог быть принят')
})
