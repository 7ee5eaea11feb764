import { inject, provide, type InjectionKey } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import type { CronJob } from '@/service-definitions/crontab.legacy'
import { useDialog, type Dialog } from '@/uikit/dialogs/useDialog'
import { showNotification } from '@/uikit/feedback/notifications'
import { useCrontabStore } from '../crontabStore'
import CrontabCommonTaskItemCreateJobModal from './CrontabCommonTaskItemCreateJobModal.vue'
import CrontabJobsItemLogsModal from './CrontabJobsItemLogsModal.vue'

const dialogKey: InjectionKey<Dialog> = Symbol('run dialogs')

/** For the section's page, which shows them: a run may start on any tab. */
export function provideRunDialogs() {
  const dialog = useDialog()
  provide(dialogKey, dialog)
  return dialog
}

/** The way of a command that is started by hand: the question, the start, its output. */
export function useRunDialogs() {
  const dialog = inject(dialogKey)!
  const store = useCrontabStore()

  const showLog = (job: CronJob) => dialog.open(CrontabJobsItemLogsModal, { job })

  async function start(command: string) {
    const job = await store.createJob(command)
    showNotification({ type: 'success', message: t('Задание успешно запущено') })
    if (job) showLog(job)
    else dialog.close()
  }

  function confirmRun({ command }: { command: string }, { isRerun = false } = {}) {
    // The tabs with tasks have not read the history: without it a run shows no output, and a lost reply runs it twice.
    store.jobs.load().catch(GlobalErrorHandler.handleIfThrowable)
    dialog.open(CrontabCommonTaskItemCreateJobModal, { command, isRerun, start })
  }

  return { showLog, start, confirmRun }
}
