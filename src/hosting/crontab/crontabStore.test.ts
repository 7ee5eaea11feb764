import { beforeEach, expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCrontabStore } from './crontabStore'
import { createDefaultTask } from './schedule/cronRules'

beforeEach(() => localStorage.clear())

test('a command that was started unseen is not run again unasked', async () => {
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
  await expect(store.createJob('php import.php')).rejects.toThrow('Прошлый запрос принят')
  expect(count('crontab.run_cron_job')).toBe(1)
})

const task = { command: 'ls', comment: '', minutes: '5', hours: '1', day_of_month: '*', day_of_week: '*', month: '*' }

test('an edited task keeps what another tab has changed since', async () => {
  let listed: object[] = [{ id: 1, enabled: 1, ...task }]
  await fakeBackend({
    'crontab.get_cron_list': () => listed,
    'crontab.change_cron_entry'(fields: object) {
      listed = [{ enabled: 1, ...fields, id: 1 }]
      return { ok: true }
    },
  })
  const store = useCrontabStore()
  await store.tasks.load()
  const opened = store.tasks.data[0]!
  listed = [{ ...opened, comment: 'from another tab' }]
  await store.editTask(opened, { ...task, hours: '7' })
  expect(store.tasks.data).toMatchObject([{ comment: 'from another tab', hours: '7' }])
  await expect(store.editTask({ ...opened, id: 2 }, { ...task, hours: '8' })).rejects.toThrow('Задание не найдено')
})

test('a task that was added or deleted unseen is told as done; one that was not, as doubtful', async () => {
  let listed: object[] = []
  const cut = (change: () => unknown) => () => {
    change()
    throw new TypeError('connection lost')
  }
  const { answers } = await fakeBackend({
    'crontab.get_cron_list': () => listed,
    'crontab.add_cron_entry': cut(() => (listed = [{ id: 1, enabled: 1, ...task }])),
    'crontab.delete_cron_entry': cut(() => (listed = [])),
  })
  const store = useCrontabStore()
  await store.createTask(task)
  await store.deleteTask(1)
  listed = [{ id: 2, enabled: 0, ...task }] // stood there before, and never runs
  answers['crontab.add_cron_entry'] = cut(() => {})
  await expect(store.createTask(task)).rejects.toThrow('мог быть принят')
})

test('a task is added unless the panel says no; a switch needs a yes', async () => {
  const { answers } = await fakeBackend({ 'crontab.get_cron_list': [] })
  const store = useCrontabStore()
  for (const answer of [{ ok: 0 }, { ok: null }, () => new Response('')]) {
    answers['crontab.change_enabled_state'] = answers['crontab.add_cron_entry'] = answer
    await expect(store.changeEnabledTask(1, false)).rejects.toMatchObject({ name: 'RefusalError' })
    const created = store.createTask(createDefaultTask())
    if (typeof answer === 'object' && answer.ok === 0)
      await expect(created).rejects.toMatchObject({ name: 'RefusalError' })
    else await created
  }
})
