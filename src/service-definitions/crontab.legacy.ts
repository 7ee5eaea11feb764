/** The scheduler of the hosting account: its cron table, and runs of commands that are started by hand. */
import { asRead, defineService, panel, repeatable, type Empty } from './defineService'

/** Five texts in cron's field syntax. The week goes from 1, Monday, to 7. */
export type CronSchedule = Record<'minutes' | 'hours' | 'day_of_month' | 'month' | 'day_of_week', string>

/** What the customer says of a task. */
export interface CrontabTask extends CronSchedule {
  command: string
  comment: string
}

export interface CronTask extends CrontabTask {
  id: number
  enabled: 0 | 1
}

export const CronJobStatus = {
  Pending: 'pending',
  Started: 'started',
  Success: 'success',
  Error: 'error',
  Timeout: 'timeout',
  InternalError: 'internal_error',
} as const

/** One run of a command. Times read "2026-03-10 14:05:00". */
export interface CronJob {
  id: number
  command: string
  comment?: string
  /** One of `CronJobStatus`, as far as we know them. */
  status: string
  /** Of a failed run: "exit status 1", "signal: killed". */
  message?: string
  date_create?: string
  date_complete?: string
}

export interface CrontabSettings {
  /** Commands may be started by hand. */
  can_exec?: boolean
  /** Hours that a run may last. */
  timeout?: number
  /** Gets the output of scheduled runs. */
  email?: string
}

export interface CronJobOutput {
  output?: string[]
  exec?: CronJob
}

/** The `error_code` with which `setCronEmail` refuses an address. */
export const CRON_EMAIL_REFUSED = 1

type Done = { ok?: boolean }
const read = asRead.defaults

export class LegacyCrontabClient extends defineService('legacy.LegacyCrontabClient', {
  getCronList: panel<Empty, CronTask[]>('crontab', 'get_cron_list', read),
  addCronEntry: panel<CrontabTask, Done>('crontab', 'add_cron_entry'),
  changeCronEntry: panel<CrontabTask & { id: number }, Done>('crontab', 'change_cron_entry', repeatable.defaults),
  deleteCronEntry: panel<{ id: number }, Done>('crontab', 'delete_cron_entry'),
  changeEnabledState: panel<Pick<CronTask, 'id' | 'enabled'>, Done>(
    'crontab',
    'change_enabled_state',
    repeatable.defaults,
  ),
  getCrontabJobList: panel<Empty, CronJob[]>('crontab', 'get_cron_jobs', read),
  runCronJob: panel<{ command: string }, { id?: number }>('crontab', 'run_cron_job'),
  /** `start`: lines that have been read already. `limit`: -1 for all the rest. */
  getJobOutput: panel<{ id: number; start: number; limit: number }, CronJobOutput>('crontab', 'get_job_output', read),
  getSettings: panel<Empty, CrontabSettings>('crontab', 'get_settings', read),
  setCronEmail: panel<{ cron_email: string }, unknown>('crontab', 'set_cron_email', repeatable.defaults),
}) {}
