import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useSettingsHistoryStore } from './historyStore'

test('an entry that says nothing but its number closes no journal', async () => {
  const entry = { id: 7, date: null, ip: null, page_key: null, type: null, vars: null }
  await fakeBackend({ '/v1/customer-protected/panel-activity': { entry: [entry] } })
  const store = useSettingsHistoryStore()
  await store.activity.load([])
  expect(store.activityLogs).toEqual([{ id: '7', shownDate: '', ip: '', pageKey: '', title: '', text: '' }])
})
