import { computed, ref } from 'vue'
import { noteAttempt } from '@/core/changes/edits'
import { AppError } from '@/core/errors/errors'
import { createEachOnce } from '@/core/errors/lostReply'
import { accept, isNo, isRefusal, panelCode } from '@/core/errors/refusals'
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
    ).catch((error: unknown) => {
      if (isRefusal(error)) void tasks.refresh() // no reason is given: the task may be gone
      throw error
    })

  /** Whoever is told of a failure tries again, and the command would run twice each time. */
  const addTask = createEachOnce({
    create: (fields: CrontabTask) => confirmed(service.addCronEntry(fields)).then(() => ({ id: 0 })),
    known: () => tasks.data, // while it is not there, only another schedule tells an older task of this command
    findNamesakes: async (fields) =>
      (await tasks.readNewest()).filter((row) => wordsOf({ ...row, comment: fields.comment }) === wordsOf(fields)),
  })
  const createTask = (task: CrontabTask) => tasks.change(() => addTask(taskFieldsOf(task)))

  /**
   * `known` is the task as it was opened, and from then on as each attempt may have left it. What another tab has changed since,
   * stays.
   */
  function editTask(known: CronTask[], edited: CrontabTask) {
    const { id } = known[0]!
    const attempts = [...known]
    const edit = (task: CrontabTask) => attempts.reduce((newest, before) => applyTaskEdit(newest, before, edited), task)
    const saving = tasks.edit(
      async (newest) => {
        const task = find(newest, id)
        if (!task) throw new AppError(t('Задание не найдено. Возможно, оно уже удалено.'))
        const fields = edit(task)
        await confirmed(service.changeCronEntry({ id, ...fields }))
        return fields
      },
      {
        found(rows) {
          const task = find(rows, id)
          const fields = task && edit(task)
          return fields && wordsOf(task) === wordsOf(fields) && fields
        },
        show: (rows, fields) => patched<CronTask>(rows, id, fields),
      },
    )
    return noteAttempt(known, { ...known[0]!, ...taskFieldsOf(edited) }, saving)
  }

  const deleteTask = (id: number) =>
    tasks.change(() => confirmed(service.deleteCronEntry({ id })), {
      found: (rows) => !find(rows, id),
      show: (rows) => rows.filter((row) => row.id !== id),
    })

  function changeEnabledTask(id: number, isWanted: boolean) {
    const enabled = isWanted ? 1 : 0
    return tasks.change(() => confirmed(service.changeEnabledState({ id, enabled })), {
      found: (rows) => Number(find(rows, id)?.enabled) === enabled,
      show: (rows) => patched(rows, id, { enabled }),
    })
  }

  const runOnce = createEachOnce({
    create: async (command: string): Promise<Pick<CronJob, 'id' | 'date_create'>> => ({
      id: Number(await accept(service.runCronJob({ command }), 'id')),
    }),
    known: () => (jobs.isLoaded ? jobs.data : undefined),
    findNamesakes: async (command) => (await jobs.readNewest()).filter((row) => row.command === command),
  })
  /** Gives the new run, unless the reloaded history lacks it. */
  async function createJob(command: string) {
    const started = await jobs.change(() => runOnce(command))
    return jobs.data.find(({ id }) => id === started.id)
  }

  /** The lines from `start` on. The run's state comes with them, and shows in the history. */
  async function getJobOutput({ id }: CronJob, start: number, options?: RequestOptions): Promise<CronJobOutput> {
    const reply = await topic.unlessLeft(service.getJobOutput({ id, start, limit: -1 }, options))
    const { exec } = reply
    if (exec) jobs.update((rows) => rows.map((row) => (row.id === id ? exec : row)))
    return reply
  }

  const setEmail = (cron_email: string) =>
    settings.change(
      () =>
        service
          .setCronEmail({ cron_email })
          .catch(panelCode({ [CRON_EMAIL_REFUSED]: { text: t('Указан некорректный email'), field: 'email' } }))
          .catch((error: unknown) => {
            if (isRefusal(error)) void settings.refresh()
            throw error
          }),
      {
        found: ({ email = '' }) => email === cron_email && {},
        show: (known) => ({ ...known, email: cron_email }),
        reload: true,
      },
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
