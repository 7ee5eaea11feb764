import {
  CRON_EMAIL_REFUSED,
  CronJobStatus,
  LegacyCrontabClient,
  type CronJob,
  type CrontabTask,
  type CronTask,
} from '@/service-definitions/crontab.legacy'
import { customer } from '../account/customer'
import { moscowTime } from '../server/dates'
import { implement } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'

interface Run {
  job: CronJob
  /** All that it will have printed in the end. */
  output: string[]
  startedAt?: number
}

const hour = 3_600_000

function task(command: string, schedule: string, comment = '', enabled: 0 | 1 = 1): CronTask {
  const [minutes, hours, day_of_month, month, day_of_week] = schedule.split(' ')
  return { id: nextId(), command, comment, minutes, hours, day_of_month, month, day_of_week, enabled }
}

const outputOf = (command: string) => [
  ...Array.from({ length: 16 }, (_, index) => `[${index + 1}/16] processed ${(index + 1) * 250} records`),
  command.includes('fail') ? 'Fatal error: the source is not available' : 'Done.',
]

function pastRun(command: string, hoursAgo: number, status: string, message = ''): Run {
  const at = Date.now() - hoursAgo * hour
  const isOver = status !== CronJobStatus.Pending && status !== CronJobStatus.Started
  const dates = { date_create: moscowTime(at), date_complete: isOver ? moscowTime(at + 42_000) : '' }
  return { job: { id: nextId(), command, status, message, ...dates }, output: outputOf(command), startedAt: at }
}

const scheduler = worldState((world) => {
  const host = `shop-${world.login}.example`
  const php = `/usr/local/bin/php8.3 ~/${host}/public_html`
  const tasks = [
    ...Array.from({ length: 21 }, (_, index) =>
      task(`/usr/bin/php ~/scripts/import.php --feed=${index + 1}`, `15 ${index} * * *`, `Прайс-лист №${index + 1}`),
    ),
    task('find ~/uploads -mtime +30 -delete', '0 4 * * 0', 'Очистка загрузок', 0),
    task('/bin/bash ~/scripts/backup.sh', '30 3 * * 1-5', 'Ночная копия'),
    task('/usr/bin/perl ~/scripts/report.pl', '0,5,10,15,20,25,30,35,40,45,50,55 9-18 * * *', 'Отчёт о заказах'),
    task(`${php}/index.php > /dev/null 2>&1`, '0 */3 * * *'),
    task(`wget -O /dev/null -t 1 -q 'https://${host}/cron.php'`, '*/5 * * * *', 'Обмен с учётной системой'),
  ]
  const runs = [
    pastRun('/bin/bash ~/scripts/backup.sh', 25, CronJobStatus.Success),
    pastRun('/usr/bin/php ~/scripts/import.php --all', 20, CronJobStatus.Timeout),
    pastRun('/usr/bin/perl ~/scripts/report.pl', 9, CronJobStatus.InternalError),
    pastRun('tar czf ~/backup/site.tgz ~/uploads', 6, CronJobStatus.Error, 'signal: killed'),
    pastRun('/usr/bin/php ~/scripts/import.php --fail', 3, CronJobStatus.Error, 'exit status 1'),
    pastRun(`${php}/index.php`, 2, CronJobStatus.Success),
    pastRun('/bin/bash ~/scripts/run', 0.2, CronJobStatus.Started),
    pastRun('du -sh ~/uploads', 0.1, CronJobStatus.Pending),
  ]
  const isInUse = world.kind === 'demo'
  return { tasks: isInUse ? tasks : [], runs: isInUse ? runs : [], email: isInUse ? `cron@${host}` : '' }
})

/** A running command prints two lines a second, and keeps its last word for the end. */
function printed({ job, output, startedAt = 0 }: Run) {
  if (job.status === CronJobStatus.Pending) return []
  if (job.status !== CronJobStatus.Started) return output
  return output.slice(0, Math.min(1 + Math.floor((Date.now() - startedAt) / 500), output.length - 1))
}

function start(world: World, command: string) {
  const job: CronJob = { id: nextId(), command, status: CronJobStatus.Pending, date_create: moscowTime() }
  const run: Run = { job, output: outputOf(command) }
  scheduler(world).runs.push(run)
  startJob(world, 2_000, () => {
    job.status = CronJobStatus.Started
    run.startedAt = Date.now()
    startJob(world, 8_000, () => {
      const fails = command.includes('fail')
      job.status = fails ? CronJobStatus.Error : CronJobStatus.Success
      job.message = fails ? 'exit status 1' : ''
      job.date_complete = moscowTime()
    })
  })
  return job.id
}

const findTask = (world: World, id: string) => scheduler(world).tasks.find((known) => String(known.id) === id)
const canExec = (world: World) => !customer(world).warnings?.crontabRestriction
const refusal = (error_code: number, error_description: string) => ({ error_code, error_description })

function fieldsOf({ command, comment, minutes, hours, day_of_month, month, day_of_week }: CrontabTask) {
  return { command, comment, minutes, hours, day_of_month, month, day_of_week }
}

export default implement(LegacyCrontabClient, {
  getCronList: (_, world) => scheduler(world).tasks,
  addCronEntry(fields, world) {
    scheduler(world).tasks.push({ ...fieldsOf(fields), id: nextId(), enabled: 1 })
    return {}
  },
  changeCronEntry(fields, world) {
    const known = findTask(world, fields.id)
    // A line of the cron table has its greatest length.
    if (!known || fields.command.length > 998) return {}
    Object.assign(known, fieldsOf(fields))
    return { ok: true }
  },
  deleteCronEntry({ id }, world) {
    const known = findTask(world, id)
    scheduler(world).tasks = scheduler(world).tasks.filter((other) => other !== known)
    return known ? { ok: true } : {}
  },
  changeEnabledState({ id, enabled }, world) {
    const known = findTask(world, id)
    if (known) known.enabled = enabled === '1' ? 1 : 0
    return known ? { ok: true } : {}
  },
  getCrontabJobList: (_, world) => scheduler(world).runs.map(({ job }) => job),
  runCronJob: ({ command }, world, call) =>
    canExec(world) ? { id: start(world, command) } : call.fail(200, refusal(2, 'Запуск заданий ограничен')),
  getJobOutput({ id, start: from }, world, call) {
    const run = scheduler(world).runs.find(({ job }) => String(job.id) === id) ?? call.fail(404)
    return { output: printed(run).slice(Number(from)), exec: run.job }
  },
  getSettings: (_, world) => ({ can_exec: canExec(world), timeout: 4, email: scheduler(world).email }),
  setCronEmail({ cron_email }, world) {
    // No mail can reach these.
    if (cron_email.endsWith('.invalid')) return refusal(CRON_EMAIL_REFUSED, 'Invalid email')
    scheduler(world).email = cron_email
    return {}
  },
})
