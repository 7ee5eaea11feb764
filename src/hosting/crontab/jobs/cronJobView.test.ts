import { expect, test } from 'vitest'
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

test('the log is offered for 24 hours by the clock of the server', () => {
  const ago = (minutes: number) =>
    new Date(Date.now() + (180 - minutes) * 60_000).toJSON().slice(0, 19).replace('T', ' ')
  const offered = [ago(1439), ago(1440), undefined].map(
    (date_create) => toCronJobView({ ...job, date_create }).logIsAvailable,
  )
  expect(offered).toEqual([true, false, false])
})
