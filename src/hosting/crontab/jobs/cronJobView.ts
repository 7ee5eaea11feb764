import { providerZone } from '@/core/constants'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { providerNow } from '@/core/transport/serverClock'
import { CronJobStatus, type CronJob } from '@/service-definitions/crontab.legacy'

const JOB_LOG_WINDOW_HOURS = 24

/** Runs are stamped by the server's clock, which the page shows beside them. Any other text is no date. */
const serverTime = (text = '') => (/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(text) ? text : undefined)

function failureText(message: string) {
  const [, kind, detail] = /^(exit status |signal: )(.*)/s.exec(message) ?? []
  if (!kind) return t('Выполнено c ошибкой')
  return kind === 'signal: ' ? `${t('Получен сигнал')}: ${detail}` : t('Завершено с кодом ') + detail
}

function stateOf({ status, message }: CronJob) {
  const running = { isDone: false, color: 'text-warning' }
  const failed = { isDone: true, color: 'text-error' }
  switch (status) {
    case CronJobStatus.Pending:
      return { ...running, statusPretty: t('Запуск') }
    case CronJobStatus.Started:
      return { ...running, statusPretty: t('Выполнение') }
    case CronJobStatus.Success:
      return { isDone: true, color: 'text-success', statusPretty: t('Выполнено') }
    case CronJobStatus.Error:
      return { ...failed, statusPretty: failureText(message ?? '') }
    case CronJobStatus.Timeout:
      return { ...failed, statusPretty: t('Истекло время выполнения') }
    case CronJobStatus.InternalError:
      return { ...failed, statusPretty: t('Внутренняя ошибка') }
    default:
      return { isDone: false, color: 'text-muted', statusPretty: t('Неизвестный статус') }
  }
}

/** A run as the screens show it. */
export function toCronJobView(job: CronJob) {
  const state = stateOf(job)
  const hoursOld = (providerNow() - Date.parse(`${serverTime(job.date_create)}${providerZone}`)) / 3_600_000
  return {
    ...job,
    ...state,
    statusIsSuccess: job.status === CronJobStatus.Success,
    statusIsError: job.status === CronJobStatus.Error,
    statusIsTimeout: job.status === CronJobStatus.Timeout,
    dateCompletePretty: state.isDone ? formatDate(serverTime(job.date_complete), 'dd.MM.yyyy HH:mm:ss') || '-' : '',
    logIsAvailable: hoursOld < JOB_LOG_WINDOW_HOURS,
  }
}

export type CronJobView = ReturnType<typeof toCronJobView>

export const formatHours = (hours: number) => `${hours} ${t('час|часа|часов', hours)}`
