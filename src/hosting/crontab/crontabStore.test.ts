import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCrontabStore } from './crontabStore'

test('a command that waits for the history is not run once the customer has left', async () => {
  const { count } = await fakeBackend({ 'crontab.run_cron_job': { id: 1 } })
  const store = useCrontabStore()
  const started = store.createJob('rm -r cache')
  store.reset()
  await expect(started).rejects.toThrow()
  expect(count('crontab.run_cron_job')).toBe(0)
})
