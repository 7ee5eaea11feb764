import { expect, test } from 'vitest'
import { formatDate } from '@/core/text/dates'
import { toCronJobView } from './cronJobView'

const job = { id: 1, command: 'ls', status: 'success' }

test.each([
  [{ status: 'started', date_complete: '2026-03-10 14:05:09' }, 'Выполнение', ''],
  [{ status: 'success', date_complete: '2026-03-10 14:05:09' }, 'Выполнено', '10.03.2026 14:05:09'],
  [{ status: 'error', message: 'exit status 2' }, 'Завершено с кодом 2', '-'],
  [{ status: 'error', message: 'signal: killed', date_complete: 'soon' }, 'Получен сигнал: killed', '-'],
  [{ status: 'error' }, 'Выполнено c ошибкой', '-'],
  [{ status: 'paused' }, 'Неизвестный статус', ''],
])('%o', (fields, statusPretty, dateCompletePretty) => {
  expect(toCronJobView({ ...job, ...fields })).toMatchObject({ statusPretty, dateCompletePretty })
})

test('the log is offered for 24 hours by the clock of the device', () => {
  const ago = (minutes: number) => formatDate(Date.now() - minutes * 60_000, 'yyyy-MM-dd HH:mm:ss')
  const offered = [ago(1439), ago(1440), undefined].map(
    (date_create) => toCronJobView({ ...job, date_create }).logIsAvailable,
  )
  expect(offered).toEqual([true, false, false])
})
