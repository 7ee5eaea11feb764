import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCrontabStore } from './crontabStore'
import { createDefaultTask } from './schedule/cronRules'

test('a command waits for no history', async () => {
  const silence = new Promise(() => {})
  const { count } = await fakeBackend({ 'crontab.run_cron_job': { id: 1 }, 'crontab.get_cron_jobs': silence })
  void useCrontabStore().createJob('rm -r cache')
  await vi.waitFor(() => expect(count('crontab.run_cron_job')).toBe(1))
})

test('a command that was started unseen is not run again', async () => {
  const runs: object[] = []
  let isOffline = false
  const { count } = await fakeBackend({
    'crontab.run_cron_job'({ command }: { command: string }) {
      runs.push({ id: 7, command })
      isOffline = true
      throw new TypeError('connection lost')
    },
    'crontab.get_cron_jobs'() {
      if (isOffline) throw new TypeError('connection lost')
      return runs
    },
  })
  const store = useCrontabStore()
  await store.jobs.load()
  await expect(store.createJob('php import.php')).rejects.toThrow()
  isOffline = false
  expect(await store.createJob('php import.php')).toMatchObject({ id: 7 })
  expect(count('crontab.run_cron_job')).toBe(1)
})

test('a change that has only lost its reply is no failure; one that was not made is', async () => {
  const task = { command: 'ls', comment: '', minutes: '5', hours: '1', day_of_month: '*', day_of_week: '*', month: '*' }
  let listed: object[] = [{ id: 1, enabled: 1, ...task }]
  const cut = (change?: () => unknown) => () => {
    change?.()
    throw new TypeError('connection lost')
  }
  const { answers } = await fakeBackend({
    'crontab.get_cron_list': () => listed,
    'crontab.change_cron_entry': (fields: { hours: string }) =>
      cut(() => (listed = [{ ...fields, id: 1, enabled: 1, hours: Number(fields.hours) }]))(),
    'crontab.change_enabled_state': cut(() => (listed = [{ id: 1, enabled: '0', ...task }])),
    'crontab.delete_cron_entry': cut(),
  })
  const store = useCrontabStore()
  await store.tasks.load()
  const opened = store.tasks.data[0]!
  listed = [{ ...opened, comment: 'from another tab' }]
  const known = [opened]
  await store.editTask(known, { ...task, hours: '7' })
  expect(store.tasks.data).toMatchObject([{ comment: 'from another tab', hours: '7' }])
  await store.editTask(known, task) // taken back
  expect(store.tasks.data).toMatchObject([{ comment: 'from another tab', hours: '1' }])
  await store.changeEnabledTask(1, false)
  await expect(store.deleteTask(1)).rejects.toThrow()
  answers['crontab.delete_cron_entry'] = cut(() => (listed = []))
  await store.deleteTask(1)
  expect(store.tasks.data).toEqual([])
  await expect(store.editTask([opened], { ...task, hours: '8' })).rejects.toThrow()

  let isOffline = false
  answers['crontab.get_cron_list'] = () => (isOffline ? cut()() : listed)
  answers['crontab.add_cron_entry'] = cut(() => {
    listed = [...listed, { id: listed.length + 2, enabled: 1, ...task }]
    isOffline = true
  })
  await expect(store.createTask(task)).rejects.toThrow()
  isOffline = false
  await store.createTask(task)
  expect(store.tasks.data).toHaveLength(1)
})

test.each([
  ['0', { ok: 0 }],
  ['null', { ok: null }],
  ['nothing', () => new Response('')],
])('what the panel answers with %s was not done', async (_, answer) => {
  const changes = { 'crontab.change_enabled_state': answer, 'crontab.add_cron_entry': answer }
  await fakeBackend({ ...changes, 'crontab.get_cron_list': [] })
  const store = useCrontabStore()
  await expect(store.changeEnabledTask(1, false)).rejects.toMatchObject({ name: 'RefusalError' })
  await expect(store.createTask(createDefaultTask())).rejects.toMatchObject({ name: 'RefusalError' })
})
