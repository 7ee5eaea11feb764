import { ref } from 'vue'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import { useForm } from '@/uikit/fields/useForm'
import { useCrontabStore } from '../crontabStore'
import { createDefaultTask } from '../schedule/cronRules'

/** The form that adds a task, and then begins anew. */
export function useNewTask() {
  const store = useCrontabStore()
  const task = ref(createDefaultTask())
  const form = useForm(async () => {
    const sent = JSON.stringify(task.value)
    await store.createTask(task.value)
    showNotification({ type: 'success', message: t('Задание успешно добавлено') })
    // Unless the next task has been begun meanwhile.
    if (JSON.stringify(task.value) === sent) task.value = createDefaultTask()
  })
  return { task, form }
}
