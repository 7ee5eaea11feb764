import { computed, ref } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept, isNo, panelCode, unlessRefused } from '@/core/errors/refusals'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  CRON_EMAIL_REFUSED,
  CronJobStatus,
  LegacyCrontabClient,
  type CronJob,
  type CronJobOutput,
  type CrontabSettings,
  type CrontabTask,
  type CronTask,
} from '@/service-definitions/crontab.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { applyTaskEdit, taskFieldsOf } from './schedule/cronRules'

type Row = { id: number; command: string }

/** The older panel may write a list as a record. */
const newestFirst = <Listed extends Row>(rows: Listed[]) => Object.values(rows ?? []).sort((a, b) => b.id - a.id)
const patched = <Listed extends Row>(rows: Listed[], id: number, fields: Partial<Listed>) =>
  rows.map((row) => (row.id === id ? { ...row, ...fields } : row))

const wordsOf = (task: CrontabTask) =>
  Object.values(taskFieldsOf(task))
    .map((text) => text.trim())
    .join('\n')

export const useCrontabStore = defineTopicStore('crontab', (topic) => {
  const service = createServiceClient(LegacyCrontabClient)

  /** Seconds by which the server's clock is ahead of the device's. */
  const timeDiff = ref(0)
  function onHeaders(headers: Headers) {
    // The header names the second that has begun: on average half of it is over.
    timeDiff.value = Math.round((Date.parse(headers.get('date') ?? '') + 500 - Date.now()) / 1000) || 0
  }

  const settings = topic.resource({
    empty: (): CrontabSettings => ({}),
    read: async (options) => ({ ...(await service.getSettings({}, { ...options, onHeaders })) }),
  })
  const tasks = topic.resource({
    empty: (): CronTask[] => [],
    read: async (options) => newestFirst(await service.getCronList({}, options)),
  })
  const jobs = topic.resource({
    empty: (): CronJob[] => [],
    read: async (options) => newestFirst(await service.getCrontabJobList({}, options)),
  })

  const find = (rows: CronTask[], id: number) => rows.find((row) => row.id === id)

  const confirmed = (request: Promise<{ ok?: boolean }>) =>
    accept(
      request.then((reply) => ({ ok: reply?.ok == null ? undefined : !isNo(reply.ok) })),
      'ok',
    )

  const addOnce = createOnce({
    order: () => 'scheduled job',
    create: (fields: CrontabTask): Promise<{ id?: number }> =>
      unlessRefused(
        service.addCronEntry(fields).then((reply) => ({ success: reply?.ok == null || !isNo(reply.ok) })),
      ).then(() => ({})),
    find: async (fields) => (await tasks.readNewest()).filter((row) => wordsOf(row) === wordsOf(fields)),
    known: () => (tasks.isLoaded ? tasks.data : undefined),
  })
  const createTask = (task: CrontabTask) => tasks.change(() => addOnce(taskFieldsOf(task)))

  /** `opened` is the task as the form showed it: what another tab has changed since, stays. */
  const editTask = (opened: CronTask, edited: CrontabTask) =>
    tasks.edit(
      async (newest) => {
        const task = find(newest, opened.id)
        if (!task) throw new AppError(t('Задание не найдено. Возможно, оно уже удалено.'))
        const fields = applyTaskEdit(task, opened, edited)
        await confirmed(service.changeCronEntry({ id: opened.id, ...fields }))
        return fields
      },
      { show: (rows, fields) => patched<CronTask>(rows, opened.id, fields) },
    )

  /** The older panel has no code for a task that is gone already, so the list is asked. */
  function deleteTask(id: number) {
    const isGone = async () => !find(await tasks.lookUp(), id)
    return tasks.change(() => attempt(() => confirmed(service.deleteCronEntry({ id })), { done: isGone }), {
      show: (rows) => rows.filter((row) => row.id !== id),
    })
  }

  function changeEnabledTask(id: number, isWanted: boolean) {
    const enabled = isWanted ? 1 : 0
    return tasks.change(() => confirmed(service.changeEnabledState({ id, enabled })), {
      show: (rows) => patched(rows, id, { enabled }),
    })
  }

  const runOnce = createOnce({
    order: () => 'run of a job',
    create: async (command: string): Promise<Pick<CronJob, 'id'>> => ({
      id: Number(await accept(service.runCronJob({ command }), 'id')),
    }),
    find: async (command) => (await jobs.readNewest()).filter((row) => row.command === command),
    known: () => (jobs.isLoaded ? jobs.data : undefined),
  })
  /** Gives the new run, unless the reloaded history lacks it. */
  async function createJob(command: string) {
    const started = await jobs.change(() => runOnce(command))
    return jobs.data.find(({ id }) => id === started.id)
  }

  /** The lines from `start` on. The run's state comes with them, and shows in the history. */
  async function getJobOutput({ id }: CronJob, start: number, options?: RequestOptions): Promise<CronJobOutput> {
    const reply = await service.getJobOutput({ id, start, limit: -1 }, options)
    const { exec } = reply
    if (exec) jobs.update((rows) => rows.map((row) => (row.id === id ? exec : row)))
    return reply
  }

  const setEmail = (cron_email: string) =>
    settings.change(
      () =>
        service
          .setCronEmail({ cron_email })
          .catch(panelCode({ [CRON_EMAIL_REFUSED]: { text: t('Указан некорректный email'), field: 'email' } })),
      { show: (known) => ({ ...known, email: cron_email }), reload: true },
    )

  const isRunning = ({ status }: CronJob) => status === CronJobStatus.Pending || status === CronJobStatus.Started

  return {
    settings,
    tasks,
    jobs,
    timeDiff,
    canExec: computed(() => Boolean(settings.data.can_exec)),
    maxExecutionTime: computed(() => Number(settings.data.timeout) || 0),
    emailPretty: computed(() => toShownName(settings.data.email ?? '')),
    runningJobsCount: computed(() => jobs.data.filter(isRunning).length),
    createTask,
    editTask,
    deleteTask,
    changeEnabledTask,
    createJob,
    getJobOutput,
    setEmail,
  }
})
